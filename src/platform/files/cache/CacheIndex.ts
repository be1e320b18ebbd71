import type { Database } from '@sqlite.org/sqlite-wasm'

/** What lies in the cache, how large it is and when it was last looked at. */
export class CacheIndex {
  constructor(private readonly database: Database) {
    database.exec(`
      CREATE TABLE IF NOT EXISTS file (address TEXT PRIMARY KEY, size INTEGER NOT NULL, used INTEGER NOT NULL);
      CREATE INDEX IF NOT EXISTS by_use ON file (used);
    `)
  }

  /** In bytes. */
  get totalBytes(): number {
    return Number(this.database.selectValue('SELECT total(size) FROM file'))
  }

  add(address: string, size: number, used = Date.now()): void {
    this.database.exec({ sql: 'REPLACE INTO file VALUES (?, ?, ?)', bind: [address, size, used] })
  }

  markUsed(addresses: Iterable<string>, used = Date.now()): void {
    this.database.transaction(() => {
      for (const address of addresses)
        this.database.exec({ sql: 'UPDATE file SET used = ? WHERE address = ?', bind: [used, address] })
    })
  }

  /** Forgets the longest unused files until the rest is no larger than `bytes`, and says which. */
  evictTo(bytes: number): string[] {
    return this.database.selectValues(
      `DELETE FROM file WHERE address IN (
         SELECT address FROM (SELECT address, sum(size) OVER (ORDER BY used DESC, address) AS kept FROM file)
         WHERE kept > ?
       ) RETURNING address`,
      [bytes],
    ) as string[]
  }

  remove(address: string): void {
    this.database.exec({ sql: 'DELETE FROM file WHERE address = ?', bind: [address] })
  }
}
