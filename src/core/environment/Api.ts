import { Global } from './Global'

/** URLs of Zorvi's web pages. They're on the back end's origin unless the build settings name another site. */
export const Api = {
  get baseWebUrl(): string {
    const url = Global.isDebug ? import.meta.env.VITE_WEB_TEST : import.meta.env.VITE_WEB
    return new URL(url || import.meta.env.VITE_BACKEND || '', location.origin).href.replace(/\/$/, '')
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
