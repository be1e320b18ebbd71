import { ApiProvider } from '../../core/ApiProvider'
import { convertToAlpha3 } from '../../core/format/convertToAlpha3'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import type { AppStore } from '../../platform/store/AppStore'
import { within } from '../../platform/within'

const patience = 5000
let opened: Promise<AppStore | undefined> | undefined

async function open(): Promise<AppStore | undefined> {
  const { openAppStore } = await import('../../platform/store/openAppStore')
  return openAppStore({
    headers: () => locator.find(ApiProvider).headers(),
    openWithin: (close) => navigator.openWithin(close),
  })
}

/** The phone's store, where plans are paid. */
export const IAPStoreUtil = {
  /** Undefined where nothing can be bought. */
  store(): Promise<AppStore | undefined> {
    opened ??= open()
      .catch(() => undefined)
      .then((store) => {
        // The phone may give it to the next one who asks, and its code may come then.
        if (!store) opened = undefined
        return store
      })
    return opened
  },

  /** Three letters: where the buyer's account is at home. Empty when the store doesn't say, or not in time. */
  async getCountryCode(): Promise<string> {
    try {
      const told = IAPStoreUtil.store().then((store) => store?.countryCode())
      return convertToAlpha3((await within(patience, told)) || '')
    } catch (error) {
      inAppLogUtil.logError(`The store doesn't tell the country: ${error}`)
      return ''
    }
  },
}
