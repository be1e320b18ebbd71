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
const minCompactionBytes = 16_000_000
/** In bytes, what is read and written at once. */
const chunkBytes = 4_000_000
/** In milliseconds, until a disk that took nothing is asked again. */
const retryDelay = 1000

const [append, sync, syncData] = [promisify(appendFile), promisify(fsync), promisify(fdatasync)]

/**
 * A file of lines that outlives a power cut and a full disk. What comes while the disk is at work is written together
 * after it, so that many lines wait no longer than one.
 */
export class Journal {
  /** The disk takes nothing; what is to be written waits until it does. */
  isWriteFailing = false
  private fd: number
  /** In bytes: so much of the file is on the disk for certain. */
  private syncedBytes = 0
  /** At this size the file is written anew. */
  private compactionBytes = 0
  private needsCompaction = false
  private isWriting = false
  private pendingLines: string[] = []
  /** They wait for all lines that came before them. */
  private pendingCallbacks: (() => void)[] = []

  /** `current` gives the lines that are enough to replace all those before. */
  constructor(
    private readonly path: string,
    private readonly snapshot: () => Iterable<string>,
  ) {
    this.fd = openSync(path, 'a+')
  }

  /** Line by line: the whole may be longer than a text can be. */
  *readLines(): Generator<string> {
    const piece = Buffer.alloc(chunkBytes)
    const decoder = new StringDecoder()
    let rest = ''
    for (;;) {
      const size = readSync(this.fd, piece, 0, chunkBytes, this.syncedBytes)
      if (size === 0) break
      this.syncedBytes += size
      const lines = (rest + decoder.write(piece.subarray(0, size))).split('\n')
      rest = lines.pop()!
      yield* lines
    }
    if (!rest) return
    yield rest
    // What follows a line that was cut off must not become a part of it.
    this.pendingLines.push('')
  }

  append(line: string): void {
    this.pendingLines.push(line)
    void this.writePending()
  }

  /** Leaves out what is outdated, soon. */
  compact(): void {
    this.needsCompaction = true
    void this.writePending()
  }

  /** Calls back when all that was added until now is on the disk; at once, if it is. `act` must not throw. */
  afterFlush(act: () => void): void {
    if (this.isWriting) this.pendingCallbacks.push(act)
    else act()
  }

  private async writePending(): Promise<void> {
    if (this.isWriting) return
    this.isWriting = true
    // Whoever is adding something may not have finished.
    await undefined
    while (this.needsCompaction || this.pendingLines.length > 0 || this.pendingCallbacks.length > 0) {
      const { pendingLines, pendingCallbacks } = this
      this.pendingLines = []
      this.pendingCallbacks = []
      try {
        await this.write(Buffer.from(pendingLines.map((line) => `${line}\n`).join('')))
        this.isWriteFailing = false
      } catch (error) {
        if (!this.isWriteFailing) console.error(`${this.path} can't be written, and is tried again:`, error)
        this.isWriteFailing = true
        this.pendingLines = pendingLines.concat(this.pendingLines)
        this.pendingCallbacks = pendingCallbacks.concat(this.pendingCallbacks)
        await pause(retryDelay)
        continue
      }
      for (const act of pendingCallbacks) act()
    }
    this.isWriting = false
  }

  private async write(bytes: Buffer): Promise<void> {
    if (this.needsCompaction || this.syncedBytes + bytes.length > this.compactionBytes) {
      this.needsCompaction = false
      try {
        return await this.writeSnapshot()
      } catch (error) {
        console.error(`${this.path} can't be written anew, and goes on as it is:`, error)
      } finally {
        this.compactionBytes = this.syncedBytes + Math.max(minCompactionBytes, this.syncedBytes)
      }
    }
    if (bytes.length === 0) return
    try {
      await append(this.fd, bytes)
      await syncData(this.fd)
      this.syncedBytes += bytes.length
    } catch (error) {
      // Half a line would take the next one along.
      ftruncateSync(this.fd, this.syncedBytes)
      throw error
    }
  }

  /** The file before it stays until the new one is whole and on the disk. */
  private async writeSnapshot(): Promise<void> {
    const path = `${this.path}.new`
    rmSync(path, { force: true })
    const file = openSync(path, 'a+')
    try {
      let piece = ''
      for (const line of this.snapshot()) {
        piece += `${line}\n`
        if (piece.length < chunkBytes) continue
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
    closeSync(this.fd)
    this.fd = file
    this.syncedBytes = fstatSync(file).size
    const folder = openSync(dirname(this.path), 'r')
    await sync(folder).finally(() => closeSync(folder))
  }
}
