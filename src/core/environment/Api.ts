import { Global } from './Global'

/** The product's pages on the web. */
export const Api = {
  get baseWebUrl(): string {
    const { VITE_WEB, VITE_WEB_TEST } = import.meta.env
    return new URL((Global.isDebug ? VITE_WEB_TEST : VITE_WEB) ?? '', location.origin).href.replace(/\/$/, '')
  },

  get privacyUrl(): string {
    return `${Api.baseWebUrl}/privacy`
  },

  get termsUrl(): string {
    return `${Api.baseWebUrl}/terms`
  },

  get subscriptionUrl(): string {
    return `${Api.baseWebUrl}/subscription`
  },
}
