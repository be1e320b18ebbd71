import { hashUrl } from '../files/hashUrl'
import { OpfsFolder } from '../files/OpfsFolder'
import { withMediaType } from '../files/withMediaType'
import { isCaptivePortalPage } from '../isCaptivePortalPage'

const cacheLifetimeMs = 7 * 24 * 3600 * 1000
const folder = new OpfsFolder('audio')
let cleanup: Promise<void> | undefined

/** Sound that was played before, for a week from its download. */
export const AudioCacheManager = {
  async getValidCache(url: string): Promise<File | undefined> {
    const name = await hashUrl(url)
    const file = await folder.read(name)
    if (!file) return undefined
    if (Date.now() - file.lastModified <= cacheLifetimeMs) return withMediaType(file, url)
    await folder.delete(name)
    return undefined
  },

  /** Does nothing when it is here already, and when it can't be had. */
  async download(url: string): Promise<void> {
    try {
      const name = await hashUrl(url)
      if (await folder.read(name)) return
      const reply = await fetch(url, { credentials: 'omit' })
      if (reply.status === 200 && !(await isCaptivePortalPage(reply)))
        await folder.write(name, await reply.blob())
      // Most sounds are never asked for again. Once a run of the app is enough.
      cleanup ??= folder.deleteOlderThan(cacheLifetimeMs)
      await cleanup
    } catch (error) {
      console.debug(`${url} will be streamed again next time:`, error)
    }
  },
}
