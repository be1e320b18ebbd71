import { Global } from './Global'

/** The product's pages on the web. */
export const Api = {
  get baseWebUrl(): string {
    const address = Global.isDebug ? import.meta.env.VITE_WEB_TEST : import.meta.env.VITE_WEB
    return new URL(address ?? '', location.origin).href.replace(/\/$/, '')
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
