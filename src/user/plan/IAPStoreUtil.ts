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
  const { connectToAppStore } = await import('../../platform/store/connectToAppStore')
  return connectToAppStore({
    headers: () => locator.find(ApiProvider).requestHeaders(),
    pushBackHandler: (close) => navigator.pushBackHandler(close),
  })
}

/** The phone's app store, which sells the plans. */
export const IAPStoreUtil = {
  /** Undefined if nothing can be bought on this phone. */
  store(): Promise<AppStore | undefined> {
    storePromise ??= openStore()
      .catch(() => undefined)
      .then((store) => {
        // Allow another attempt, because the error may be temporary.
        if (!store) storePromise = undefined
        return store
      })
    return storePromise
  },

  /** Country of the user's store account, as a three-letter code. Empty if the store doesn't return it in time. */
  async getCountryCode(): Promise<string> {
    try {
      const countryCode = IAPStoreUtil.store().then((store) => store?.countryCode())
      return convertToAlpha3((await withTimeout(countryCodeTimeout, countryCode)) || '')
    } catch (error) {
      inAppLogUtil.logError(`Getting the store's country failed: ${error}`)
      return ''
    }
  },
}
