import { getWebStorage } from '../storage/getWebStorage'

type Listener = (link: string) => void

/** In sessionStorage: per tab, and kept while other pages are visited to sign in. */
const pendingLinkKey = 'zorvi.waitingLink'
const unredeemedReferralKey = 'zorvi.unredeemedLink'
const listeners = new Set<Listener>()

/** Deep links: the one that opened the app, and those opened while it is running. */
export const appLinks = {
  /**
   * Undefined if the app was opened without a link. Phones don't pass `zorvi:` links to a web app, so these and
   * campaign links arrive as `/?link=…`.
   */
  initialLink(): string | undefined {
    const { pathname, search, href } = location
    if (pathname !== '/') return href
    const link = new URLSearchParams(search).get('link') ?? undefined
    return link?.replace(/^web\+zorvi:/, 'zorvi:')
  },

  /** Removes the link from the URL, so that a reload doesn't open it again. */
  clearInitialLink(): void {
    history.replaceState(history.state, '', '/')
  },

  /** Subscribes to the links that the user opens from now on. */
  onLink(listener: Listener): void {
    listeners.add(listener)
  },

  dispatchLink(link: string): void {
    for (const listener of listeners) listener(link)
  },

  /** The link to open after sign-in. */
  get pendingLink(): string | undefined {
    return getWebStorage('sessionStorage')?.getItem(pendingLinkKey) ?? undefined
  },
  set pendingLink(link: string | undefined) {
    if (link) getWebStorage('sessionStorage')?.setItem(pendingLinkKey, link)
    else getWebStorage('sessionStorage')?.removeItem(pendingLinkKey)
  },

  /** A referral link whose code couldn't be redeemed, and the error message that the user saw (`told`). */
  get unredeemedReferral(): { link: string; told: string } | undefined {
    return JSON.parse(getWebStorage('sessionStorage')?.getItem(unredeemedReferralKey) ?? 'null') ?? undefined
  },
  set unredeemedReferral(referral: { link: string; told: string } | undefined) {
    if (referral) getWebStorage('sessionStorage')?.setItem(unredeemedReferralKey, JSON.stringify(referral))
    else getWebStorage('sessionStorage')?.removeItem(unredeemedReferralKey)
  },
}
