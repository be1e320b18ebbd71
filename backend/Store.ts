import { closeSync, existsSync, openSync, readFileSync, renameSync, writeFileSync, writeSync } from 'node:fs'

/** Records of one kind by id, in the order in which they were first put. */
export interface Collection<T> {
  get(id: string): T | undefined
  all(): T[]
  entries(): [string, T][]
  put(id: string, record: T): void
  delete(id: string): void
}

/** In letters: a file smaller than this isn't worth the trouble. */
const smallest = 16_000_000

/**
 * Everything the back end knows, in memory and in one file. The file is a journal, a line for each change, written
 * before the answer leaves: what was acknowledged survives a crash. Starting rewrites it without what is outdated.
 */
export class Store {
  private readonly collections = new Map<string, Map<string, unknown>>()
  private journal: number | undefined
  /** In letters, what the file held when it was written anew, and what has come since. */
  private size = 0
  private added = 0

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

  private records(name: string): Map<string, unknown> {
    const records = this.collections.get(name) ?? new Map()
    this.collections.set(name, records)
    return records
  }

  private read(text: string): void {
    for (const line of text.split('\n')) {
      let change: [string, string, unknown?]
      try {
        change = JSON.parse(line)
      } catch {
        continue // the last line of a process that was killed while it wrote
      }
      const [name, id, record] = change
      if (record === undefined) this.records(name).delete(id)
      else this.records(name).set(id, record)
    }
  }

  private lines(): string {
    let text = ''
    for (const [name, records] of this.collections) {
      for (const [id, record] of records) text += `${JSON.stringify([name, id, record])}\n`
    }
    return text
  }

  private write(change: unknown[]): void {
    if (this.journal === undefined) return
    const line = `${JSON.stringify(change)}\n`
    writeSync(this.journal, line)
    this.added += line.length
    if (this.added > Math.max(smallest, this.size)) this.rewrite()
  }
}
