import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { navigator } from '../core/navigator/Navigator'
import { onReconnect } from '../core/onReconnect'
import { S } from '../l10n/S'
import { appLinks } from '../platform/appLinks/appLinks'

export type AppLinkType = 'groupsShare' | 'referral' | 'templateShare' | 'singular' | 'unknown'

interface FollowOptions {
  /** Nobody has tapped the link now. */
  isRepeated: boolean
  /** Called when no answer came at all: the user is told, and the link waits for the network. */
  whenLost: () => void
}

/** What is done with a link of each kind. Their code comes with the first link that needs it. */
const strategies: Record<
  Exclude<AppLinkType, 'unknown'>,
  () => Promise<(link: string, following: FollowOptions) => unknown>
> = {
  groupsShare: async () => (await import('./strategies/AppLinkGroupsShareStrategy')).followGroupsShareLink,
  referral: async () => (await import('./strategies/AppLinkReferralStrategy')).followReferralLink,
  templateShare: async () =>
    (await import('./strategies/AppLinkTemplateShareStrategy')).followTemplateShareLink,
  singular: async () => (await import('./strategies/AppLinkSingularStrategy')).followSingularLink,
}

/**
 * Takes in the links that lead into the app. They wait until somebody is signed in. The newest one counts, also while
 * another is still being followed.
 */
class AppLinkHandler {
  private isSignedIn = false
  /** The links that are not at their ends yet, in their order. */
  private activeLinks: { link: string; isRepeated: boolean; isAwaited: () => boolean }[] = []
  private stopRetrying = () => {}

  /** The link that waits for somebody to sign in. */
  get pendingLink(): string | undefined {
    return appLinks.pendingLink
  }

  /** Once, at the start of the app. */
  onRegisterAppLinks(): void {
    appLinks.onLink((link) => this.handleLink(link))
    const link = appLinks.initialLink()
    if (link) this.handleLink(link)
  }

  /** Somebody is signed in. */
  onInitHandleAppLinks(): void {
    this.isSignedIn = true
    const link = this.followPendingLink()
    const { unredeemedReferral } = appLinks
    // A new referral takes its place.
    if (unredeemedReferral && getLinkType(link ?? '') !== 'referral')
      void this.follow(unredeemedReferral.link, true)
  }

  /** Nobody is any more. A link that found the session expired is followed at the next one. */
  onSignedOut(): void {
    this.isSignedIn = false
    this.stopRetrying()
    appLinks.pendingLink =
      this.activeLinks.findLast(({ isRepeated }) => !isRepeated)?.link ?? appLinks.pendingLink
    this.activeLinks = []
  }

  /** `isTold` when the user knows that there was no network. */
  private followPendingLink(isTold = false): string | undefined {
    const link = appLinks.pendingLink
    appLinks.pendingLink = undefined
    if (link) void this.follow(link, false, isTold)
    return link
  }

  /** The link waits for the network while the user does, or for the next start. */
  private retryWhenOnline(link: string, isAwaited: () => boolean): void {
    appLinks.pendingLink = link
    this.stopRetrying()
    this.stopRetrying = onReconnect(() => {
      if (!isAwaited()) return
      this.stopRetrying()
      this.followPendingLink(true)
    })
  }

  private handleLink(link: string): void {
    const meant = unwrapShortLink(link)
    if (getLinkType(meant) === 'unknown') {
      // It may be the address of a page that opens by itself.
      inAppLogUtil.logInfo(`The link ${link} is none of the app's.`)
      return
    }
    appLinks.clearInitialLink()
    appLinks.pendingLink = meant
    if (this.isSignedIn) this.followPendingLink()
  }

  /** A second tap on a link that is still awaited changes nothing. `isRepeated` when nobody has tapped it now. */
  private async follow(link: string, isRepeated = false, isTold = false): Promise<void> {
    if (this.activeLinks.some((other) => other.link === link && other.isAwaited())) return
    if (!isRepeated) this.cancelOtherLinks()
    const way = { link, isRepeated, isAwaited: navigator.createStillHereCheck() }
    this.activeLinks.push(way)
    // Somebody may have signed out meanwhile, or followed another.
    const isWanted = () => this.activeLinks.includes(way)
    const whenLost = () => {
      if (isRepeated || !isWanted()) return
      if (!isTold) showFailToast(S.current.networkConnectionLost)
      this.retryWhenOnline(link, way.isAwaited)
    }
    await runStrategy(link, isWanted, { isRepeated, whenLost })
    this.activeLinks = this.activeLinks.filter((other) => other !== way)
  }

  private cancelOtherLinks(): void {
    const repeated = this.activeLinks.filter(({ isRepeated }) => isRepeated)
    if (repeated.length === this.activeLinks.length) return
    this.activeLinks = repeated
    navigator.cancelPendingNavigation()
    LoadingUtil.dismiss()
  }
}

export const GlobalAppLinkUtils = new AppLinkHandler()

/** Until the code for it is there, the link may have lost its turn. */
async function runStrategy(link: string, isWanted: () => boolean, following: FollowOptions): Promise<void> {
  const type = getLinkType(link)
  if (type === 'unknown') return
  const strategy = await strategies[type]().catch(() => undefined)
  if (!strategy) return following.whenLost()
  try {
    if (isWanted()) await strategy(link, following)
  } catch (error) {
    inAppLogUtil.logError(`The link ${link} leads nowhere: ${error}`)
  }
}

/** The first test that holds decides. */
export function getLinkType(link: string): AppLinkType {
  if (link.startsWith('zorvi://') && /\/(chat|fun|zorvi)$/.test(link)) return 'singular'
  if (!/^(http|zorvi)/.test(link)) return 'unknown'
  if (/\/(g|v|game|userinfo)\//.test(link)) return 'groupsShare'
  if (link.includes('/referral/')) return 'referral'
  return link.includes('/filter/') ? 'templateShare' : 'unknown'
}

/** Campaigns have short links, which carry the one that is meant. */
export function unwrapShortLink(link: string): string {
  const shortHost = import.meta.env.VITE_ATTRIBUTION_LINK_HOST
  if (!shortHost || !URL.canParse(link)) return link
  const { host, searchParams } = new URL(link)
  return (host.includes(shortHost) && searchParams.get('_dl')) || link
}
