import { keyOf } from '../files/keyOf'
import { OriginFolder } from '../files/OriginFolder'
import { playable } from '../files/playable'
import { isPageInstead } from '../isPageInstead'

const lifetime = 7 * 24 * 3600 * 1000
const folder = new OriginFolder('audio')
let tidying: Promise<void> | undefined

/** Sound that was played before, for a week from its download. */
export const AudioCacheManager = {
  async getValidCache(url: string): Promise<File | undefined> {
    const name = await keyOf(url)
    const file = await folder.read(name)
    if (!file) return undefined
    if (Date.now() - file.lastModified <= lifetime) return playable(file, url)
    await folder.delete(name)
    return undefined
  },

  /** Does nothing when it is here already, and when it can't be had. */
  async download(url: string): Promise<void> {
    try {
      const name = await keyOf(url)
      if (await folder.read(name)) return
      const reply = await fetch(url, { credentials: 'omit' })
      if (reply.status === 200 && !(await isPageInstead(reply))) await folder.write(name, await reply.blob())
      // Most sounds are never asked for again. Once a run of the app is enough.
      tidying ??= folder.deleteOlderThan(lifetime)
      await tidying
    } catch (error) {
      console.debug(`${url} will be streamed again next time:`, error)
    }
  },
}
