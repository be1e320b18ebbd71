/*
 * Fetches the address of the membership page's background along with its tag pictures, and stores
 * both through `GlobalNetCache`.
 */
import { ask } from '../core/api/ask'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { getPlanPictures } from '../model/plan/planCalls'
import { fileCache } from '../platform/files/FileCache'
import { GlobalNetCache } from './GlobalNetCache'

export const GlobalNetUtils = {
  /** Has the pictures of the membership page here before anybody opens it. */
  async onRequestSubscribeConfig(): Promise<void> {
    const { answer, status } = await ask(getPlanPictures, {})
    if (status !== 200) return GlobalNetCache.saveSubscribeBackground('')
    if (!answer) return
    const { url = '', getplus = [] } = answer
    try {
      // Awaited before anything is saved, so if the download throws, both stored values stay as
      // they were and the error is logged.
      if (url) await fileCache.url(url)
      GlobalNetCache.saveSubscribeBackground(url)
      GlobalNetCache.saveSubscribeTagImage(JSON.stringify(getplus))
    } catch (error) {
      inAppLogUtil.logError(`获取订阅背景图片失败: ${error}`)
    }
  },
}
