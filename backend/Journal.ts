import {
  appendFile,
  closeSync,
  fdatasync,
  fstatSync,
  fsync,
  ftruncateSync,
  openSync,
  readSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { dirname } from 'node:path'
import { StringDecoder } from 'node:string_decoder'
import { setTimeout as pause } from 'node:timers/promises'
import { promisify } from 'node:util'

/** In bytes: a file doesn't count as outdated before it has grown by so much. */
const smallest = 16_000_000
/** In bytes, what is read and written at once. */
const pieceSize = 4_000_000
/** In milliseconds, until a disk that took nothing is asked again. */
const patience = 1000

const [append, sync, syncData] = [promisify(appendFile), promisify(fsync), promisify(fdatasync)]

/**
 * A file of lines that outlives a power cut and a full disk. What comes while the disk is at work is written together
 * after it, so that many lines wait no longer than one.
 */
export class Journal {
  /** The disk takes nothing; what is to be written waits until it does. */
  isStuck = false
  private file: number
  /** In bytes: so much of the file is on the disk for certain. */
  private end = 0
  /** At this size the file is written anew. */
  private limit = 0
  private isOutdated = false
  private isAtWork = false
  private lines: string[] = []
  /** They wait for all lines that came before them. */
  private acts: (() => void)[] = []

  /** `current` gives the lines that are enough to replace all those before. */
  constructor(
    private readonly path: string,
    private readonly current: () => Iterable<string>,
  ) {
    this.file = openSync(path, 'a+')
  }

  /** Line by line: the whole may be longer than a text can be. */
  *read(): Generator<string> {
    const piece = Buffer.alloc(pieceSize)
    const decoder = new StringDecoder()
    let rest = ''
    for (;;) {
      const size = readSync(this.file, piece, 0, pieceSize, this.end)
      if (size === 0) break
      this.end += size
      const lines = (rest + decoder.write(piece.subarray(0, size))).split('\n')
      rest = lines.pop()!
      yield* lines
    }
    if (!rest) return
    yield rest
    // What follows a line that was cut off must not become a part of it.
    this.lines.push('')
  }

  add(line: string): void {
    this.lines.push(line)
    void this.work()
  }

  /** Leaves out what is outdated, soon. */
  rewrite(): void {
    this.isOutdated = true
    void this.work()
  }

  /** Calls back when all that was added until now is on the disk; at once, if it is. `act` must not throw. */
  onceWritten(act: () => void): void {
    if (this.isAtWork) this.acts.push(act)
    else act()
  }

  private async work(): Promise<void> {
    if (this.isAtWork) return
    this.isAtWork = true
    // Whoever is adding something may not have finished.
    await undefined
    while (this.isOutdated || this.lines.length > 0 || this.acts.length > 0) {
      const { lines, acts } = this
      this.lines = []
      this.acts = []
      try {
        await this.write(Buffer.from(lines.map((line) => `${line}\n`).join('')))
        this.isStuck = false
      } catch (error) {
        if (!this.isStuck) console.error(`${this.path} can't be written, and is tried again:`, error)
        this.isStuck = true
        this.lines = lines.concat(this.lines)
        this.acts = acts.concat(this.acts)
        await pause(patience)
        continue
      }
      for (const act of acts) act()
    }
    this.isAtWork = false
  }

  private async write(bytes: Buffer): Promise<void> {
    if (this.isOutdated || this.end + bytes.length > this.limit) {
      this.isOutdated = false
      try {
        return await this.replace()
      } catch (error) {
        console.error(`${this.path} can't be written anew, and goes on as it is:`, error)
      } finally {
        this.limit = this.end + Math.max(smallest, this.end)
      }
    }
    if (bytes.length === 0) return
    try {
      await append(this.file, bytes)
      await syncData(this.file)
      this.end += bytes.length
    } catch (error) {
      // Half a line would take the next one along.
      ftruncateSync(this.file, this.end)
      throw error
    }
  }

  /** The file before it stays until the new one is whole and on the disk. */
  private async replace(): Promise<void> {
    const path = `${this.path}.new`
    rmSync(path, { force: true })
    const file = openSync(path, 'a+')
    try {
      let piece = ''
      for (const line of this.current()) {
        piece += `${line}\n`
        if (piece.length < pieceSize) continue
        writeFileSync(file, piece)
        piece = ''
      }
      writeFileSync(file, piece)
      await sync(file)
      renameSync(path, this.path)
    } catch (error) {
      closeSync(file)
      rmSync(path, { force: true })
      throw error
    }
    closeSync(this.file)
    this.file = file
    this.end = fstatSync(file).size
    const folder = openSync(dirname(this.path), 'r')
    await sync(folder).finally(() => closeSync(folder))
  }
}
