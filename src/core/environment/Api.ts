import { Global } from './Global'

/** The product's pages on the web: a site of their own when the settings name one, or else the back end has them. */
export const Api = {
  get baseWebUrl(): string {
    const address = Global.isDebug ? import.meta.env.VITE_WEB_TEST : import.meta.env.VITE_WEB
    return new URL(address || import.meta.env.VITE_BACKEND || '', location.origin).href.replace(/\/$/, '')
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
