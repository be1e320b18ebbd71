/**
 * Runs a WebAssembly program of the command line that writes one file, and returns that file. It gives the program
 * what speech needs of the system, and nothing of this machine. Node's own interface for such programs now and then
 * brought the whole process down.
 */
export async function runProgram(program, args) {
  const file = new MemoryFile()
  const words = ['program', ...args].map((word) => new TextEncoder().encode(`${word}\0`))
  const outFolder = new TextEncoder().encode('/out')
  const folder = 3
  const opened = 4
  let said = ''

  let memory
  const view = () => new DataView(memory.buffer)
  const bytes = (at, length) => new Uint8Array(memory.buffer, at, length)
  const number = (at, value) => view().setUint32(at, value, true)
  const buffers = (at, count) =>
    Array.from({ length: count }, (_, index) => {
      const start = at + index * 8
      return bytes(view().getUint32(start, true), view().getUint32(start + 4, true))
    })

  const done = 0
  const badFile = 8
  const system = {
    args_sizes_get(count, size) {
      number(count, words.length)
      number(
        size,
        words.reduce((sum, word) => sum + word.length, 0),
      )
      return done
    },
    args_get(pointers, at) {
      let next = at
      for (const [index, word] of words.entries()) {
        number(pointers + index * 4, next)
        bytes(next, word.length).set(word)
        next += word.length
      }
      return done
    },
    clock_time_get(_clock, _precision, at) {
      view().setBigUint64(at, BigInt(Date.now()) * 1_000_000n, true)
      return done
    },
    fd_prestat_get(fd, at) {
      if (fd !== folder) return badFile
      number(at, 0)
      number(at + 4, outFolder.length)
      return done
    },
    fd_prestat_dir_name(_fd, at, length) {
      bytes(at, length).set(outFolder.subarray(0, length))
      return done
    },
    fd_fdstat_get(fd, at) {
      const character = 2
      const directory = 3
      const regular = 4
      bytes(at, 24).fill(0)
      view().setUint8(at, fd === folder ? directory : fd === opened ? regular : character)
      // It may do everything with what it was given.
      view().setBigUint64(at + 8, 2n ** 64n - 1n, true)
      view().setBigUint64(at + 16, 2n ** 64n - 1n, true)
      return done
    },
    path_open(_fd, _flags, _path, _length, _how, _rights, _inherited, _more, at) {
      number(at, opened)
      return done
    },
    fd_write(fd, list, count, at) {
      let written = 0
      for (const part of buffers(list, count)) {
        if (fd === opened) file.write(part)
        else said += new TextDecoder().decode(part)
        written += part.length
      }
      number(at, written)
      return done
    },
    fd_seek(fd, offset, from, at) {
      if (fd !== opened) return badFile
      view().setBigUint64(at, BigInt(file.seek(Number(offset), from)), true)
      return done
    },
    fd_read: () => badFile,
    fd_close: () => done,
    fd_fdstat_set_flags: () => done,
    proc_exit(code) {
      throw new Exit(code)
    },
  }

  const { exports } = await WebAssembly.instantiate(program, { wasi_snapshot_preview1: system })
  memory = exports.memory
  try {
    exports._start()
  } catch (error) {
    if (!(error instanceof Exit)) throw error
    if (error.code !== 0) throw new Error(`The program ended with ${error.code}: ${said}`)
  }
  return file.content()
}

class Exit {
  constructor(code) {
    this.code = code
  }
}

class MemoryFile {
  #bytes = new Uint8Array(2 ** 18)
  #size = 0
  #at = 0

  write(part) {
    const end = this.#at + part.length
    if (end > this.#bytes.length) {
      const larger = new Uint8Array(Math.max(end, this.#bytes.length * 2))
      larger.set(this.#bytes)
      this.#bytes = larger
    }
    this.#bytes.set(part, this.#at)
    this.#at = end
    this.#size = Math.max(this.#size, end)
  }

  seek(offset, from) {
    this.#at = [0, this.#at, this.#size][from] + offset
    return this.#at
  }

  content() {
    return Buffer.from(this.#bytes.slice(0, this.#size).buffer)
  }
}
