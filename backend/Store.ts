import { Journal } from './Journal'

/** Records of one kind by id, in the order in which they were first put. */
export interface Collection<T> {
  get(id: string): T | undefined
  all(): T[]
  entries(): [string, T][]
  put(id: string, record: T): void
  delete(id: string): void
}

/** Of one record; without a record, it is deleted. */
type Change = [collection: string, id: string, record?: unknown]

/** Changes as lines, and what waits until they are written. */
interface Transaction {
  lines: string[]
  callbacks: (() => void)[]
}

/**
 * Everything the back end knows, in memory and in one file. The file is a journal, a line for each change or for
 * those that belong together. Nobody is told of anything before the disk has it: what was acknowledged survives a
 * power cut, and what a full disk doesn't take yet stays between the back end and its memory.
 */
export class Store {
  private readonly collections = new Map<string, Map<string, unknown>>()
  private readonly journal: Journal | undefined
  /** Those that are being made and belong together. */
  private openTransaction: Transaction | undefined
  /** How many there have been: whoever looks before and after an act knows whether it has changed anything. */
  changeCount = 0

  /**
   * Without a file everything ends with the process, as tests like it. Records hold whole addresses of pictures and
   * files: those of this machine follow when the back end is started at another `port`.
   */
  constructor(path?: string, port?: number) {
    if (!path) return
    this.journal = new Journal(path, () => this.snapshotLines())
    for (const line of this.journal.readLines()) {
      this.replayLine(
        port ? line.replace(/(?<=http:\/\/([\w-]+\.)?localhost:)\d+(?=\/files\/)/g, String(port)) : line,
      )
    }
    this.compact()
  }

  /** Until then the file holds also what was changed and deleted. It does so by itself when that has become much. */
  compact(): void {
    this.journal?.compact()
  }

  /** The disk is full, or worse: whatever is asked now couldn't be answered. */
  get isWriteFailing(): boolean {
    return this.journal?.isWriteFailing ?? false
  }

  collection<T>(name: string): Collection<T> {
    const records = this.recordsOf(name) as Map<string, T>
    return {
      get: (id) => records.get(id),
      all: () => [...records.values()],
      entries: () => [...records],
      put: (id, record) => {
        // What can't be written isn't there either.
        this.writeChange([name, id, record])
        records.set(id, record)
      },
      delete: (id) => {
        if (records.delete(id)) this.writeChange([name, id])
      },
    }
  }

  /** After a crash all of these changes are there, or none. Changes after an `await` don't belong to them. */
  transaction<T>(change: () => T): T {
    if (this.openTransaction) return change()
    const joined: Transaction = { lines: [], callbacks: [] }
    this.openTransaction = joined
    try {
      return change()
    } finally {
      this.openTransaction = undefined
      if (joined.lines.length > 0) this.journal!.append(`[${joined.lines.join(',')}]`)
      for (const act of joined.callbacks) this.afterFlush(act)
    }
  }

  /**
   * For what nobody may hear of before it is written down. All that is told this way keeps its order. What goes wrong
   * with one act is logged: the others are those of other people, and more is to be written after them.
   */
  afterFlush(act: () => void): void {
    if (this.openTransaction) {
      this.openTransaction.callbacks.push(act)
      return
    }
    const safely = () => {
      try {
        act()
      } catch (error) {
        console.error('What was to follow a change failed:', error)
      }
    }
    if (this.journal) this.journal.afterFlush(safely)
    else safely()
  }

  flushed(): Promise<void> {
    return new Promise((resolve) => this.afterFlush(resolve))
  }

  private recordsOf(name: string): Map<string, unknown> {
    const records = this.collections.get(name) ?? new Map()
    this.collections.set(name, records)
    return records
  }

  private replayLine(line: string): void {
    let change: Change | Change[]
    try {
      change = JSON.parse(line)
    } catch {
      return // of a process that was killed while it wrote
    }
    for (const [name, id, record] of isSingleChange(change) ? [change] : change) {
      if (record === undefined) this.recordsOf(name).delete(id)
      else this.recordsOf(name).set(id, record)
    }
  }

  private *snapshotLines(): Generator<string> {
    for (const [name, records] of this.collections) {
      for (const [id, record] of records) yield JSON.stringify([name, id, record])
    }
  }

  private writeChange(change: Change): void {
    this.changeCount++
    if (!this.journal) return
    const line = JSON.stringify(change)
    if (this.openTransaction) this.openTransaction.lines.push(line)
    else this.journal.append(line)
  }
}

const isSingleChange = (change: Change | Change[]): change is Change => typeof change[0] === 'string'
