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

/** Compact the file only after it has grown by at least this much. */
const minCompactionBytes = 16_000_000
const chunkBytes = 4_000_000
/** Wait before retrying a failed write, in ms. */
const retryDelay = 1000

const [append, sync, syncData] = [promisify(appendFile), promisify(fsync), promisify(fdatasync)]

/**
 * Append-only file of lines that survives power cuts and full disks. Lines that arrive during a write are batched, so
 * that they share the next `fdatasync`.
 */
export class Journal {
  /** True from a failed write, for example on a full disk, until a retry succeeds. */
  isWriteFailing = false
  private fd: number
  /** Size of the part that has been read or synced to disk. */
  private syncedBytes = 0
  /** File size that triggers a compaction. */
  private compactionBytes = 0
  private needsCompaction = false
  private isWriting = false
  private pendingLines: string[] = []
  /** Called once all lines that were added before them are on disk. */
  private pendingCallbacks: (() => void)[] = []

  /** `snapshot` returns the lines that replace the whole file when it is compacted. */
  constructor(
    private readonly path: string,
    private readonly snapshot: () => Iterable<string>,
  ) {
    this.fd = openSync(path, 'a+')
  }

  /** Reads in chunks, because the whole file may exceed the maximum length of a string. */
  *readLines(): Generator<string> {
    const chunk = Buffer.alloc(chunkBytes)
    const decoder = new StringDecoder()
    let partialLine = ''
    for (;;) {
      const size = readSync(this.fd, chunk, 0, chunkBytes, this.syncedBytes)
      if (size === 0) break
      this.syncedBytes += size
      const lines = (partialLine + decoder.write(chunk.subarray(0, size))).split('\n')
      partialLine = lines.pop()!
      yield* lines
    }
    if (!partialLine) return
    yield partialLine
    // Terminate a line that was cut off, so that the next one isn't appended to it.
    this.pendingLines.push('')
  }

  append(line: string): void {
    this.pendingLines.push(line)
    void this.writePending()
  }

  /** Schedules a rewrite of the file without outdated lines. */
  compact(): void {
    this.needsCompaction = true
    void this.writePending()
  }

  /**
   * Runs `callback`, which must not throw, once all lines added so far are on disk. If they already are, it runs now.
   */
  afterFlush(callback: () => void): void {
    if (this.isWriting) this.pendingCallbacks.push(callback)
    else callback()
  }

  private async writePending(): Promise<void> {
    if (this.isWriting) return
    this.isWriting = true
    // Batch all lines that the caller adds synchronously.
    await undefined
    while (this.needsCompaction || this.pendingLines.length > 0 || this.pendingCallbacks.length > 0) {
      const { pendingLines, pendingCallbacks } = this
      this.pendingLines = []
      this.pendingCallbacks = []
      try {
        await this.write(Buffer.from(pendingLines.map((line) => `${line}\n`).join('')))
        this.isWriteFailing = false
      } catch (error) {
        if (!this.isWriteFailing) console.error(`Can't write to ${this.path}, retrying:`, error)
        this.isWriteFailing = true
        this.pendingLines = pendingLines.concat(this.pendingLines)
        this.pendingCallbacks = pendingCallbacks.concat(this.pendingCallbacks)
        await pause(retryDelay)
        continue
      }
      for (const callback of pendingCallbacks) callback()
    }
    this.isWriting = false
  }

  /** Appends the bytes, or rewrites the whole file if it has grown a lot. The snapshot already contains these lines. */
  private async write(bytes: Buffer): Promise<void> {
    if (this.needsCompaction || this.syncedBytes + bytes.length > this.compactionBytes) {
      this.needsCompaction = false
      try {
        return await this.writeSnapshot()
      } catch (error) {
        console.error(`Can't compact ${this.path}, still appending to it:`, error)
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
      // Remove a partially written line, which would corrupt the next one.
      ftruncateSync(this.fd, this.syncedBytes)
      throw error
    }
  }

  /** Writes a new file and renames it once it is synced, so that a crash never leaves a partial one. */
  private async writeSnapshot(): Promise<void> {
    const path = `${this.path}.new`
    rmSync(path, { force: true })
    const file = openSync(path, 'a+')
    try {
      let chunk = ''
      for (const line of this.snapshot()) {
        chunk += `${line}\n`
        if (chunk.length < chunkBytes) continue
        writeFileSync(file, chunk)
        chunk = ''
      }
      writeFileSync(file, chunk)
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
