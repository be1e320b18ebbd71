import { closeSync, existsSync, openSync, readFileSync, renameSync, writeFileSync, writeSync } from 'node:fs'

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
interface Joined {
  lines: string[]
  acts: (() => void)[]
}

/** In letters: a file smaller than this isn't worth the trouble. */
const smallest = 16_000_000

/**
 * Everything the back end knows, in memory and in one file. The file is a journal, a line for each change or for
 * those that belong together, written before the answer leaves: what was acknowledged survives a crash. Starting
 * rewrites it without what is outdated.
 */
export class Store {
  private readonly collections = new Map<string, Map<string, unknown>>()
  private journal: number | undefined
  /** In letters, what the file held when it was written anew, and what has come since. */
  private size = 0
  private added = 0
  /** Those that are being made and belong together. */
  private joined: Joined | undefined

  /**
   * Without a file everything ends with the process, as tests like it. Records hold whole addresses of pictures and
   * files: those of this machine follow when the back end is started at another `port`.
   */
  constructor(
    private readonly path?: string,
    port?: number,
  ) {
    if (path && existsSync(path)) {
      const text = readFileSync(path, 'utf8')
      this.read(
        port ? text.replace(/(?<=http:\/\/([\w-]+\.)?localhost:)\d+(?=\/files\/)/g, String(port)) : text,
      )
    }
    this.rewrite()
  }

  /** Until then the file holds also what was changed and deleted. It does so by itself when that has become much. */
  rewrite(): void {
    if (!this.path) return
    const lines = this.lines()
    this.size = lines.length
    this.added = 0
    writeFileSync(`${this.path}.new`, lines)
    renameSync(`${this.path}.new`, this.path)
    if (this.journal !== undefined) closeSync(this.journal)
    this.journal = openSync(this.path, 'a')
  }

  collection<T>(name: string): Collection<T> {
    const records = this.records(name) as Map<string, T>
    return {
      get: (id) => records.get(id),
      all: () => [...records.values()],
      entries: () => [...records],
      put: (id, record) => {
        records.set(id, record)
        this.write([name, id, record])
      },
      delete: (id) => {
        if (records.delete(id)) this.write([name, id])
      },
    }
  }

  /** After a crash all of these changes are there, or none. Changes after an `await` don't belong to them. */
  together<T>(change: () => T): T {
    if (this.joined) return change()
    const joined: Joined = { lines: [], acts: [] }
    this.joined = joined
    try {
      return change()
    } finally {
      this.joined = undefined
      if (joined.lines.length > 0) this.append(`[${joined.lines.join(',')}]`)
      for (const act of joined.acts) act()
    }
  }

  /** For what nobody may hear of before it is written down. */
  onceWritten(act: () => void): void {
    if (this.joined) this.joined.acts.push(act)
    else act()
  }

  private records(name: string): Map<string, unknown> {
    const records = this.collections.get(name) ?? new Map()
    this.collections.set(name, records)
    return records
  }

  private read(text: string): void {
    for (const line of text.split('\n')) {
      let change: Change | Change[]
      try {
        change = JSON.parse(line)
      } catch {
        continue // the last line of a process that was killed while it wrote
      }
      for (const [name, id, record] of isOne(change) ? [change] : change) {
        if (record === undefined) this.records(name).delete(id)
        else this.records(name).set(id, record)
      }
    }
  }

  private lines(): string {
    let text = ''
    for (const [name, records] of this.collections) {
      for (const [id, record] of records) text += `${JSON.stringify([name, id, record])}\n`
    }
    return text
  }

  private write(change: Change): void {
    if (this.journal === undefined) return
    const line = JSON.stringify(change)
    if (this.joined) this.joined.lines.push(line)
    else this.append(line)
  }

  private append(line: string): void {
    writeSync(this.journal!, `${line}\n`)
    this.added += line.length
    if (this.added > Math.max(smallest, this.size)) this.rewrite()
  }
}

const isOne = (change: Change | Change[]): change is Change => typeof change[0] === 'string'
