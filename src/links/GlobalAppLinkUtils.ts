import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast } from '../core/feedback/toastUtil'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { navigator } from '../core/navigator/Navigator'
import { onNetworkBack } from '../core/onNetworkBack'
import { S } from '../l10n/S'
import { appLinks } from '../platform/appLinks/appLinks'

export type AppLinkType = 'groupsShare' | 'referral' | 'templateShare' | 'singular' | 'unknown'

interface Following {
  /** Nobody has tapped the link now. */
  isRepeated: boolean
  /** Called when no answer came at all: the user is told, and the link waits for the network. */
  whenLost: () => void
}

/** What is done with a link of each kind. Their code comes with the first link that needs it. */
const strategies: Record<
  Exclude<AppLinkType, 'unknown'>,
  () => Promise<(link: string, following: Following) => unknown>
> = {
  groupsShare: async () => (await import('./strategies/AppLinkGroupsShareStrategy')).followGroupsShare,
  referral: async () => (await import('./strategies/AppLinkReferralStrategy')).followReferral,
  templateShare: async () => (await import('./strategies/AppLinkTemplateShareStrategy')).followTemplateShare,
  singular: async () => (await import('./strategies/AppLinkSingularStrategy')).followSingular,
}

/**
 * Takes in the links that lead into the app. They wait until somebody is signed in. The newest one counts, also while
 * another is still being followed.
 */
class AppLinkIntake {
  private isReady = false
  /** The links that are not at their ends yet, in their order. */
  private underWay: { link: string; isRepeated: boolean; isAwaited: () => boolean }[] = []
  private stopRetrying = () => {}

  /** The link that waits for somebody to sign in. */
  get pendingLink(): string | undefined {
    return appLinks.waiting
  }

  /** Once, at the start of the app. */
  onRegisterAppLinks(): void {
    appLinks.onLink((link) => this.deliver(link))
    const link = appLinks.initialLink()
    if (link) this.deliver(link)
  }

  /** Somebody is signed in. */
  onInitHandleAppLinks(): void {
    this.isReady = true
    const link = this.followWaiting()
    const { unredeemed } = appLinks
    // A new referral takes its place.
    if (unredeemed && typeOf(link ?? '') !== 'referral') void this.follow(unredeemed.link, true)
  }

  /** Nobody is any more. A link that found the session expired is followed at the next one. */
  onSignedOut(): void {
    this.isReady = false
    this.stopRetrying()
    appLinks.waiting = this.underWay.findLast(({ isRepeated }) => !isRepeated)?.link ?? appLinks.waiting
    this.underWay = []
  }

  /** `isTold` when the user knows that there was no network. */
  private followWaiting(isTold = false): string | undefined {
    const link = appLinks.waiting
    appLinks.waiting = undefined
    if (link) void this.follow(link, false, isTold)
    return link
  }

  /** The link waits for the network while the user does, or for the next start. */
  private putOff(link: string, isAwaited: () => boolean): void {
    appLinks.waiting = link
    this.stopRetrying()
    this.stopRetrying = onNetworkBack(() => {
      if (!isAwaited()) return
      this.stopRetrying()
      this.followWaiting(true)
    })
  }

  private deliver(link: string): void {
    const meant = withoutWrapping(link)
    if (typeOf(meant) === 'unknown') {
      // It may be the address of a page that opens by itself.
      inAppLogUtil.logInfo(`The link ${link} is none of the app's.`)
      return
    }
    appLinks.taken()
    appLinks.waiting = meant
    if (this.isReady) this.followWaiting()
  }

  /** A second tap on a link that is still awaited changes nothing. `isRepeated` when nobody has tapped it now. */
  private async follow(link: string, isRepeated = false, isTold = false): Promise<void> {
    if (this.underWay.some((other) => other.link === link && other.isAwaited())) return
    if (!isRepeated) this.giveUpOthers()
    const way = { link, isRepeated, isAwaited: navigator.awaitHere() }
    this.underWay.push(way)
    // Somebody may have signed out meanwhile, or followed another.
    const isWanted = () => this.underWay.includes(way)
    const whenLost = () => {
      if (isRepeated || !isWanted()) return
      if (!isTold) showFailToast(S.current.networkConnectionLost)
      this.putOff(link, way.isAwaited)
    }
    await follow(link, isWanted, { isRepeated, whenLost })
    this.underWay = this.underWay.filter((other) => other !== way)
  }

  private giveUpOthers(): void {
    const repeated = this.underWay.filter(({ isRepeated }) => isRepeated)
    if (repeated.length === this.underWay.length) return
    this.underWay = repeated
    navigator.turnElsewhere()
    LoadingUtil.dismiss()
  }
}

export const GlobalAppLinkUtils = new AppLinkIntake()

/** Until the code for it is there, the link may have lost its turn. */
async function follow(link: string, isWanted: () => boolean, following: Following): Promise<void> {
  const type = typeOf(link)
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
export function typeOf(link: string): AppLinkType {
  if (link.startsWith('zorvi://') && /\/(chat|fun|zorvi)$/.test(link)) return 'singular'
  if (!/^(http|zorvi)/.test(link)) return 'unknown'
  if (/\/(g|v|game|userinfo)\//.test(link)) return 'groupsShare'
  if (link.includes('/referral/')) return 'referral'
  return link.includes('/filter/') ? 'templateShare' : 'unknown'
}

/** Campaigns have short links, which carry the one that is meant. */
export function withoutWrapping(link: string): string {
  const shortHost = import.meta.env.VITE_ATTRIBUTION_LINK_HOST
  if (!shortHost || !URL.canParse(link)) return link
  const { host, searchParams } = new URL(link)
  return (host.includes(shortHost) && searchParams.get('_dl')) || link
}
