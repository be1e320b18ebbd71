import { getWebStorage } from '../storage/getWebStorage'

type Listener = (link: string) => void

/** In this tab alone, and also after a reload: whoever signs in comes back from other pages. */
const pendingLinkKey = 'zorvi.waitingLink'
const unredeemedReferralKey = 'zorvi.unredeemedLink'
const listeners = new Set<Listener>()

/** The links that lead into the app: the one that opened it, and those that the user taps while it runs. */
export const appLinks = {
  /**
   * Undefined when the app was just opened. Phones hand no links of the app's own scheme to a web app; these and those
   * of campaigns come within an address, as "/?link=…".
   */
  initialLink(): string | undefined {
    const { pathname, search, href } = location
    if (pathname !== '/') return href
    const link = new URLSearchParams(search).get('link') ?? undefined
    return link?.replace(/^web\+zorvi:/, 'zorvi:')
  },

  /** The link is known now: a reload doesn't come back to it. */
  clearInitialLink(): void {
    history.replaceState(history.state, '', '/')
  },

  /** Called with each link that the user opens from now on. */
  onLink(listener: Listener): void {
    listeners.add(listener)
  },

  dispatchLink(link: string): void {
    for (const listener of listeners) listener(link)
  },

  /** The link that waits until somebody is signed in. */
  get pendingLink(): string | undefined {
    return getWebStorage('sessionStorage')?.getItem(pendingLinkKey) ?? undefined
  },
  set pendingLink(link: string | undefined) {
    if (link) getWebStorage('sessionStorage')?.setItem(pendingLinkKey, link)
    else getWebStorage('sessionStorage')?.removeItem(pendingLinkKey)
  },

  /** A friend's link whose code couldn't be redeemed, and what the user was told about it. */
  get unredeemedReferral(): { link: string; told: string } | undefined {
    return JSON.parse(getWebStorage('sessionStorage')?.getItem(unredeemedReferralKey) ?? 'null') ?? undefined
  },
  set unredeemedReferral(referral: { link: string; told: string } | undefined) {
    if (referral) getWebStorage('sessionStorage')?.setItem(unredeemedReferralKey, JSON.stringify(referral))
    else getWebStorage('sessionStorage')?.removeItem(unredeemedReferralKey)
  },
}
