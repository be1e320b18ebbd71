import { ApiProvider } from '../../core/ApiProvider'
import { convertToAlpha3 } from '../../core/format/convertToAlpha3'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import type { AppStore } from '../../platform/store/AppStore'
import { withTimeout } from '../../platform/withTimeout'

const countryCodeTimeout = 5000
let storePromise: Promise<AppStore | undefined> | undefined

async function openStore(): Promise<AppStore | undefined> {
  const { openAppStore } = await import('../../platform/store/openAppStore')
  return openAppStore({
    headers: () => locator.find(ApiProvider).requestHeaders(),
    pushBackHandler: (close) => navigator.pushBackHandler(close),
  })
}

/** The phone's store, where plans are paid. */
export const IAPStoreUtil = {
  /** Undefined where nothing can be bought. */
  store(): Promise<AppStore | undefined> {
    storePromise ??= openStore()
      .catch(() => undefined)
      .then((store) => {
        // The phone may give it to the next one who asks, and its code may come then.
        if (!store) storePromise = undefined
        return store
      })
    return storePromise
  },

  /** Three letters: where the buyer's account is at home. Empty when the store doesn't say, or not in time. */
  async getCountryCode(): Promise<string> {
    try {
      const told = IAPStoreUtil.store().then((store) => store?.countryCode())
      return convertToAlpha3((await withTimeout(countryCodeTimeout, told)) || '')
    } catch (error) {
      inAppLogUtil.logError(`The store doesn't tell the country: ${error}`)
      return ''
    }
  },
}
