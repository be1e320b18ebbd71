import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { navigator } from '../core/navigator/Navigator'
import { retryOnReconnect } from '../core/retryOnReconnect'
import { S } from '../l10n/S'
import { appLinks } from '../platform/appLinks/appLinks'

export type AppLinkType = 'groupsShare' | 'referral' | 'templateShare' | 'singular' | 'unknown'

interface FollowOptions {
  /** True if the user tapped the link before they last signed in or started the app, and isn't waiting for it now. */
  isFromEarlierSession: boolean
  /** Call this if there was no response at all. The user gets an error message, and the link is retried later. */
  onNetworkError: () => void
}

/** Follows a link of each type. The code is lazy-loaded. */
const strategies: Record<
  Exclude<AppLinkType, 'unknown'>,
  () => Promise<(link: string, options: FollowOptions) => unknown>
> = {
  groupsShare: async () => (await import('./strategies/AppLinkGroupsShareStrategy')).followGroupOrContactLink,
  referral: async () => (await import('./strategies/AppLinkReferralStrategy')).followReferralLink,
  templateShare: async () =>
    (await import('./strategies/AppLinkTemplateShareStrategy')).openSharedProductGroup,
  singular: async () => (await import('./strategies/AppLinkSingularStrategy')).followCampaignLink,
}

/**
 * Handles links that open the app. They wait until the user has signed in. A new link cancels the one that is being
 * followed.
 */
class AppLinkHandler {
  private isSignedIn = false
  /** Links that are being followed, oldest first. */
  private activeLinks: { link: string; isFromEarlierSession: boolean; isStillHere: () => boolean }[] = []
  private stopRetrying = () => {}

  /** The link that is waiting for a sign-in or for the network. */
  get pendingLink(): string | undefined {
    return appLinks.pendingLink
  }

  /** Call once at startup. */
  onRegisterAppLinks(): void {
    appLinks.onLink((link) => this.handleLink(link))
    const link = appLinks.initialLink()
    if (link) this.handleLink(link)
  }

  /** Call after sign-in. */
  onInitHandleAppLinks(): void {
    this.isSignedIn = true
    const link = this.followPendingLink()
    const { unredeemedReferral } = appLinks
    // Retries a code that couldn't be redeemed, unless a new referral link replaces it.
    const isNewReferral = getLinkType(link ?? '') === 'referral'
    if (unredeemedReferral && !isNewReferral)
      void this.follow(unredeemedReferral.link, { isFromEarlierSession: true })
  }

  /** Call after sign-out. A link that failed because the session had expired is followed after the next sign-in. */
  onSignedOut(): void {
    this.isSignedIn = false
    this.stopRetrying()
    const interruptedLink = this.activeLinks.findLast(
      ({ isFromEarlierSession }) => !isFromEarlierSession,
    )?.link
    if (interruptedLink) appLinks.pendingLink = interruptedLink
    this.activeLinks = []
  }

  /** `wasNotified` is true if the user already knows that there was no network. */
  private followPendingLink({ wasNotified = false } = {}): string | undefined {
    const link = appLinks.pendingLink
    appLinks.pendingLink = undefined
    if (link) void this.follow(link, { wasNotified })
    return link
  }

  /**
   * Retries the link when the phone goes online and the user is still waiting for it. Otherwise, it's followed at the
   * next start.
   */
  private retryWhenOnline(link: string, isStillHere: () => boolean): void {
    appLinks.pendingLink = link
    this.stopRetrying()
    this.stopRetrying = retryOnReconnect(() => {
      if (!isStillHere()) return
      this.stopRetrying()
      this.followPendingLink({ wasNotified: true })
    })
  }

  private handleLink(link: string): void {
    const appLink = unwrapShortLink(link)
    if (getLinkType(appLink) === 'unknown') {
      // Some URLs belong to pages that `renderApp` opens, such as the plain sign-in form.
      inAppLogUtil.logInfo(`Ignoring the link ${link}, which isn't an app link.`)
      return
    }
    appLinks.clearInitialLink()
    appLinks.pendingLink = appLink
    if (this.isSignedIn) this.followPendingLink()
  }

  /** Follows a link, unless the user is still waiting for the same one after an earlier tap. */
  private async follow(
    link: string,
    { isFromEarlierSession = false, wasNotified = false } = {},
  ): Promise<void> {
    if (this.activeLinks.some((other) => other.link === link && other.isStillHere())) return
    if (!isFromEarlierSession) this.cancelOtherLinks()
    const activeLink = { link, isFromEarlierSession, isStillHere: navigator.createStillHereCheck() }
    this.activeLinks.push(activeLink)
    // The user may have signed out in the meantime, or followed another link.
    const isCurrent = () => this.activeLinks.includes(activeLink)
    const onNetworkError = () => {
      if (isFromEarlierSession || !isCurrent()) return
      if (!wasNotified) showFailToast(S.current.networkConnectionLost)
      this.retryWhenOnline(link, activeLink.isStillHere)
    }
    await runStrategy(link, isCurrent, { isFromEarlierSession, onNetworkError })
    this.activeLinks = this.activeLinks.filter((other) => other !== activeLink)
  }

  private cancelOtherLinks(): void {
    const earlierLinks = this.activeLinks.filter(({ isFromEarlierSession }) => isFromEarlierSession)
    if (earlierLinks.length === this.activeLinks.length) return
    this.activeLinks = earlierLinks
    navigator.cancelPendingNavigation()
    LoadingUtil.dismiss()
  }
}

export const GlobalAppLinkUtils = new AppLinkHandler()

/** Loads the code for this type of link first. By then, another link may have replaced this one. */
async function runStrategy(link: string, isCurrent: () => boolean, options: FollowOptions): Promise<void> {
  const type = getLinkType(link)
  if (type === 'unknown') return
  const strategy = await strategies[type]().catch(() => undefined)
  if (!strategy) return options.onNetworkError()
  try {
    if (isCurrent()) await strategy(link, options)
  } catch (error) {
    inAppLogUtil.logError(`Following the link ${link} failed: ${error}`)
  }
}

/** A link can match several types. The first one counts. */
export function getLinkType(link: string): AppLinkType {
  if (link.startsWith('zorvi://') && /\/(chat|fun|zorvi)$/.test(link)) return 'singular'
  if (!/^(http|zorvi)/.test(link)) return 'unknown'
  if (/\/(g|v|game|userinfo)\//.test(link)) return 'groupsShare'
  if (link.includes('/referral/')) return 'referral'
  return link.includes('/filter/') ? 'templateShare' : 'unknown'
}

/** Campaigns use short links that contain the actual link. */
export function unwrapShortLink(link: string): string {
  const shortHost = import.meta.env.VITE_ATTRIBUTION_LINK_HOST
  if (!shortHost || !URL.canParse(link)) return link
  const { host, searchParams } = new URL(link)
  return (host.includes(shortHost) && searchParams.get('_dl')) || link
}
