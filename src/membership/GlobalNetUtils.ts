import { ApiProvider } from '../core/ApiProvider'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { JsonFields } from '../core/json/JsonFields'
import { locator } from '../core/ServiceLocator'
import { fileCache } from '../platform/files/FileCache'
import { GlobalNetCache } from './GlobalNetCache'

export const GlobalNetUtils = {
  /** Has the pictures of the membership page here before anybody opens it. */
  async onRequestSubscribeConfig(): Promise<void> {
    const { status, body } = await locator.find(ApiProvider).get('/api/membership/image/background')
    if (status !== 200) return GlobalNetCache.saveSubscribeBackground('')
    try {
      const config = new JsonFields(body)
      const url = config.text('url') ?? ''
      const badges = (config.list('getplus') ?? []).map((badge) => {
        const fields = new JsonFields(badge)
        return { url: fields.text('url') ?? null, level: fields.integer('level') ?? null }
      })
      if (url) await fileCache.url(url)
      GlobalNetCache.saveSubscribeBackground(url)
      GlobalNetCache.saveSubscribeTagImage(JSON.stringify(badges))
    } catch (error) {
      inAppLogUtil.logError(`获取订阅背景图片失败: ${error}`)
    }
  },
}
