/**
 * Runs a command-line program in WebAssembly that writes one file, and returns that file. Only implements the system
 * calls that speech synthesis needs, without access to this machine. Node's own WASI implementation sometimes crashed
 * the whole process.
 */
export async function runProgram(program, args) {
  const file = new MemoryFile()
  // C programs expect each argument to end with a zero byte, and the first one to be the program's
  // own name.
  const encodedArgs = ['program', ...args].map((arg) => new TextEncoder().encode(`${arg}\0`))
  const outFolder = new TextEncoder().encode('/out')
  // Descriptors 0 to 2 are the standard streams, so a WASI program looks for preopened folders
  // from 3 upwards.
  const folderDescriptor = 3
  const fileDescriptor = 4
  let output = ''

  let memory
  // Views are made afresh for each access, because growing the WebAssembly memory detaches the old
  // buffer.
  const view = () => new DataView(memory.buffer)
  const bytes = (address, length) => new Uint8Array(memory.buffer, address, length)
  const writeUint32 = (address, value) => view().setUint32(address, value, true)
  /** Reads a list of buffers, each with its address and length. */
  const buffers = (address, count) =>
    Array.from({ length: count }, (_, index) => {
      // An entry takes 8 bytes, a little-endian address and then a length, so the entry with index
      // 2 starts at address + 16.
      const start = address + index * 8
      return bytes(view().getUint32(start, true), view().getUint32(start + 4, true))
    })

  const success = 0
  const badDescriptor = 8
  const system = {
    args_sizes_get(count, size) {
      writeUint32(count, encodedArgs.length)
      writeUint32(
        size,
        encodedArgs.reduce((sum, arg) => sum + arg.length, 0),
      )
      return success
    },
    args_get(pointers, address) {
      let nextAddress = address
      // The strings lie back to back: "program" with its zero byte takes 8 bytes, so the second
      // pointer is address + 8.
      for (const [index, arg] of encodedArgs.entries()) {
        writeUint32(pointers + index * 4, nextAddress)
        bytes(nextAddress, arg.length).set(arg)
        nextAddress += arg.length
      }
      return success
    },
    clock_time_get(_clock, _precision, address) {
      view().setBigUint64(address, BigInt(Date.now()) * 1_000_000n, true)
      return success
    },
    fd_prestat_get(fd, address) {
      // The error for descriptor 4 ends the program's search for preopened folders.
      if (fd !== folderDescriptor) return badDescriptor
      writeUint32(address, 0)
      writeUint32(address + 4, outFolder.length)
      return success
    },
    fd_prestat_dir_name(_fd, address, length) {
      bytes(address, length).set(outFolder.subarray(0, length))
      return success
    },
    fd_fdstat_get(fd, address) {
      const character = 2
      const directory = 3
      const regular = 4
      bytes(address, 24).fill(0)
      view().setUint8(
        address,
        fd === folderDescriptor ? directory : fd === fileDescriptor ? regular : character,
      )
      // All rights for the file and the folder.
      view().setBigUint64(address + 8, 2n ** 64n - 1n, true)
      view().setBigUint64(address + 16, 2n ** 64n - 1n, true)
      return success
    },
    path_open(_fd, _flags, _path, _length, _how, _rights, _inherited, _more, address) {
      // Path and flags are ignored: whatever is opened, the program gets the one file, with its
      // content and position unchanged.
      writeUint32(address, fileDescriptor)
      return success
    },
    fd_write(fd, list, count, address) {
      let written = 0
      for (const part of buffers(list, count)) {
        // Text for other descriptors is only kept for the error message when the exit code isn't
        // 0.
        if (fd === fileDescriptor) file.write(part)
        else output += new TextDecoder().decode(part)
        written += part.length
      }
      writeUint32(address, written)
      return success
    },
    fd_seek(fd, offset, from, address) {
      if (fd !== fileDescriptor) return badDescriptor
      view().setBigUint64(address, BigInt(file.seek(Number(offset), from)), true)
      return success
    },
    fd_read: () => badDescriptor,
    fd_close: () => success,
    fd_fdstat_set_flags: () => success,
    proc_exit(code) {
      // Throwing unwinds the WebAssembly stack, since the program must not continue after it
      // exits. The catch around _start tells this from real crashes.
      throw new Exit(code)
    },
  }

  const { exports } = await WebAssembly.instantiate(program, { wasi_snapshot_preview1: system })
  // The system calls read and write this memory, so it has to be set before _start runs.
  memory = exports.memory
  try {
    exports._start()
  } catch (error) {
    if (!(error instanceof Exit)) throw error
    if (error.code !== 0) throw new Error(`The program ended with ${error.code}: ${output}`)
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
  #position = 0

  write(part) {
    const end = this.#position + part.length
    if (end > this.#bytes.length) {
      const larger = new Uint8Array(Math.max(end, this.#bytes.length * 2))
      larger.set(this.#bytes)
      this.#bytes = larger
    }
    this.#bytes.set(part, this.#position)
    this.#position = end
    // After seeking back, a write replaces bytes without shrinking the file.
    this.#size = Math.max(this.#size, end)
  }

  seek(offset, from) {
    // `from` is 0 for the start, 1 for the current position and 2 for the end: offset -10 from the
    // end of 100 bytes gives 90.
    this.#position = [0, this.#position, this.#size][from] + offset
    return this.#position
  }

  content() {
    // slice copies just the written bytes; the `buffer` of a subarray would include the unused
    // capacity.
    return Buffer.from(this.#bytes.slice(0, this.#size).buffer)
  }
}
