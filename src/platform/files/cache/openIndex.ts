import type { SAHPoolUtil, Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import type { OpfsFolder } from '../OpfsFolder'
import { CacheIndex } from './CacheIndex'

const indexName = 'file-cache'

/**
 * The index is one tab's at a time. This resolves when it is ours, which may be never, and rejects where the browser
 * can't keep one.
 */
export function openIndex(files: OpfsFolder): Promise<CacheIndex> {
  return new Promise((resolve, reject) => {
    navigator.locks
      .request(indexName, async () => {
        resolve(await openDatabase(files))
        await new Promise(() => {}) // ours until the tab closes
      })
      .catch(reject)
  })
}

async function openDatabase(files: OpfsFolder): Promise<CacheIndex> {
  const { default: start } = await import('@sqlite.org/sqlite-wasm')
  const pool = await openPool(await start())
  try {
    return new CacheIndex(new pool.OpfsSAHPoolDb('/index'))
  } catch (error) {
    console.warn('The index of the file cache is damaged; the cache begins anew.', error)
    await pool.wipeFiles()
    await files.clear()
    return new CacheIndex(new pool.OpfsSAHPoolDb('/index'))
  }
}

/** The tab that had the files before may take a moment to let go of them. */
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
