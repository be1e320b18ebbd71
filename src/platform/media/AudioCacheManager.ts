import { fileNameForUrl } from '../files/fileNameForUrl'
import { OpfsFolder } from '../files/OpfsFolder'
import { withAudioOrVideoType } from '../files/withAudioOrVideoType'
import { isCaptivePortalPage } from '../isCaptivePortalPage'

const cacheLifetimeMs = 7 * 24 * 3600 * 1000
const folder = new OpfsFolder('audio')
let cleanup: Promise<void> | undefined

/** Keeps audio files on disk for a week after their download. */
export const AudioCacheManager = {
  async getValidCache(url: string): Promise<File | undefined> {
    const name = await fileNameForUrl(url)
    const file = await folder.read(name)
    if (!file) return undefined
    if (Date.now() - file.lastModified <= cacheLifetimeMs) return withAudioOrVideoType(file, url)
    await folder.delete(name)
    return undefined
  },

  /** Does nothing if the file is cached already. Never rejects. */
  async download(url: string): Promise<void> {
    try {
      const name = await fileNameForUrl(url)
      if (await folder.read(name)) return
      const response = await fetch(url, { credentials: 'omit' })
      if (response.status === 200 && !(await isCaptivePortalPage(response)))
        await folder.write(name, await response.blob())
      // Delete expired files once per app start, because most sounds are never played again.
      cleanup ??= folder.deleteOlderThan(cacheLifetimeMs)
      await cleanup
    } catch (error) {
      console.debug(`Could not cache ${url}:`, error)
    }
  },
}
