/*
 * Keeps one row per file address in SQLite, so that the total size and the choice of files to drop
 * come from queries, without reading the files.
 */
import type { Database } from '@sqlite.org/sqlite-wasm'

/** Size and last use of each cached file, in SQLite. */
export class CacheIndex {
  constructor(private readonly database: Database) {
    database.exec(`
      CREATE TABLE IF NOT EXISTS file (address TEXT PRIMARY KEY, size INTEGER NOT NULL, used INTEGER NOT NULL);
      CREATE INDEX IF NOT EXISTS by_use ON file (used);
    `)
  }

  get totalBytes(): number {
    // total() gives 0 for an empty table, where sum() would give null.
    return Number(this.database.selectValue('SELECT total(size) FROM file'))
  }

  add(url: string, size: number, used = Date.now()): void {
    // Replaces the row of a known address, so that its size isn't counted twice.
    this.database.exec({ sql: 'REPLACE INTO file VALUES (?, ?, ?)', bind: [url, size, used] })
  }

  markUsed(urls: Iterable<string>, used = Date.now()): void {
    this.database.transaction(() => {
      for (const url of urls)
        this.database.exec({ sql: 'UPDATE file SET used = ? WHERE address = ?', bind: [used, url] })
    })
  }

  /** Removes the least recently used files until the rest fits into `maxBytes`. Returns the removed URLs. */
  evictTo(maxBytes: number): string[] {
    // The sum runs from the newest file to the oldest: with five files of 200 bytes and a limit of
    // 900, it reaches 1000 at the oldest, which goes.
    return this.database.selectValues(
      `DELETE FROM file WHERE address IN (
         SELECT address FROM (SELECT address, sum(size) OVER (ORDER BY used DESC, address) AS kept FROM file)
         WHERE kept > ?
       ) RETURNING address`,
      [maxBytes],
    ) as string[]
  }

  remove(url: string): void {
    this.database.exec({ sql: 'DELETE FROM file WHERE address = ?', bind: [url] })
  }
}
