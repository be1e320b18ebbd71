import { Journal } from './Journal'

/** Records of one kind by id, in the order in which they were first put. */
export interface Collection<T> {
  get(id: string): T | undefined
  all(): T[]
  entries(): [string, T][]
  put(id: string, record: T): void
  delete(id: string): void
}

/** Deletions have no record. */
type Change = [collection: string, id: string, record?: unknown]

/** Changes as JSON lines, and callbacks to run once they are on disk. */
interface Transaction {
  lines: string[]
  callbacks: (() => void)[]
}

/**
 * In-memory database of the back end, persisted as a journal with one line per change or transaction. Responses and
 * messages wait until their changes are on disk, so that confirmed data survives a power cut.
 */
export class Store {
  private readonly collections = new Map<string, Map<string, unknown>>()
  private readonly journal: Journal | undefined
  private openTransaction: Transaction | undefined
  /** Compare it before and after an action to find out whether the action changed any data. */
  changeCount = 0

  /**
   * Without a path, data is only kept in memory, for tests. Stored URLs of the back end's files are updated when users
   * reach it at another `origin` than before.
   */
  constructor(path?: string, origin?: string) {
    if (!path) return
    this.journal = new Journal(path, () => this.snapshotLines())
    const origins = this.collection<string>('origins')
    for (const line of this.journal.readLines()) {
      this.replayLine(origin ? updateFileUrls(line, origins.get('last'), origin) : line)
    }
    if (origin) origins.put('last', origin)
    this.compact()
  }

  /** Removes overwritten and deleted records from the file. Runs automatically when the file has grown a lot. */
  compact(): void {
    this.journal?.compact()
  }

  /** True while the disk is full or broken. Requests should fail then, because nothing can be saved. */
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
        // Serialize first: if that throws, the record must not be in memory either.
        this.writeChange([name, id, record])
        records.set(id, record)
      },
      delete: (id) => {
        if (records.delete(id)) this.writeChange([name, id])
      },
    }
  }

  /** Makes changes atomic: after a crash, all or none of them are there. Changes after an `await` aren't included. */
  transaction<T>(change: () => T): T {
    if (this.openTransaction) return change()
    const transaction: Transaction = { lines: [], callbacks: [] }
    this.openTransaction = transaction
    try {
      return change()
    } finally {
      this.openTransaction = undefined
      if (transaction.lines.length > 0) this.journal!.append(`[${transaction.lines.join(',')}]`)
      for (const callback of transaction.callbacks) this.afterFlush(callback)
    }
  }

  /**
   * Runs `callback` once all changes so far are on disk. Callbacks keep their order, and errors are only logged, so
   * that they don't affect other users' callbacks or later writes.
   */
  afterFlush(callback: () => void): void {
    if (this.openTransaction) {
      this.openTransaction.callbacks.push(callback)
      return
    }
    const runCallback = () => {
      try {
        callback()
      } catch (error) {
        console.error('A callback after a write failed:', error)
      }
    }
    if (this.journal) this.journal.afterFlush(runCallback)
    else runCallback()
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
      return // Cut off by a crash during the write.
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

/** Replaces the previous origin and those on localhost, but leaves URLs of other websites alone. */
function updateFileUrls(line: string, lastOrigin: string | undefined, origin: string): string {
  const localOrigin = /(https?):\/\/((?:[\w-]+\.)?localhost|127\.0\.0\.1)(:\d+)?(?=\/files\/)/g
  return line
    .replaceAll(`${lastOrigin}/files/`, `${origin}/files/`)
    .replace(localOrigin, (url, scheme, host) =>
      // On localhost, https URLs lead to a proxy. Never replace them by http.
      origin.startsWith(scheme) ? origin.replace('//localhost', `//${host}`) : url,
    )
}
