import type { SAHPoolUtil, Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import type { OpfsFolder } from '../OpfsFolder'
import { CacheIndex } from './CacheIndex'

const indexName = 'file-cache'

/** Opens the index once no other tab holds it, which may be never. Rejects if the browser can't store an index. */
export function openCacheIndexWhenUnlocked(files: OpfsFolder): Promise<CacheIndex> {
  return new Promise((resolve, reject) => {
    navigator.locks
      .request(indexName, async () => {
        resolve(await openDatabase(files))
        await new Promise(() => {}) // hold the lock until the tab closes
      })
      .catch(reject)
  })
}

async function openDatabase(files: OpfsFolder): Promise<CacheIndex> {
  const { default: initSqlite } = await import('@sqlite.org/sqlite-wasm')
  const pool = await openPool(await initSqlite())
  try {
    return new CacheIndex(new pool.OpfsSAHPoolDb('/index'))
  } catch (error) {
    console.warn('The index of the file cache is damaged. Clearing the cache:', error)
    await pool.wipeFiles()
    await files.clear()
    return new CacheIndex(new pool.OpfsSAHPoolDb('/index'))
  }
}

/** Retries, because the tab that held the files before may take a moment to release them. */
async function openPool(sqlite: Sqlite3Static, attempts = 5): Promise<SAHPoolUtil> {
  const options = {
    name: indexName,
    initialCapacity: 4,
    preserveOnInitFailure: true,
    forceReinitIfPreviouslyFailed: true,
  }
  try {
    return await sqlite.installOpfsSAHPoolVfs(options)
  } catch (error) {
    if (attempts === 1) throw error
    await new Promise((resolve) => setTimeout(resolve, 200))
    return openPool(sqlite, attempts - 1)
  }
}
