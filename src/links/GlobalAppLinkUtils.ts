import { inAppLogUtil } from '../core/inAppLogUtil'
import { appLinks } from '../platform/appLinks/appLinks'

export type AppLinkType = 'groupsShare' | 'referral' | 'templateShare' | 'singular' | 'unknown'

/** What is done with a link of each kind. Their code comes with the first link that needs it. */
const strategies: Partial<Record<AppLinkType, () => Promise<(link: string) => unknown>>> = {
  groupsShare: async () => (await import('./groups/AppLinkGroupsShareStrategy')).followGroupsShare,
}

/** Takes in the links that lead into the app. They wait until somebody is signed in; the newest one counts. */
class AppLinkIntake {
  pendingLink: string | undefined
  private isReady = false
  private lastLink = ''
  private followedLink: string | undefined

  /** Once, at the start of the app. */
  onRegisterAppLinks(): void {
    const link = appLinks.initialLink()
    if (link) this.deliver(link)
  }

  /** Somebody is signed in. */
  onInitHandleAppLinks(): void {
    this.isReady = true
    const { pendingLink } = this
    this.pendingLink = undefined
    if (pendingLink) void this.handleAppLink(pendingLink)
  }

  /** Nobody is any more. A link that found the session expired is followed at the next one. */
  onSignedOut(): void {
    this.isReady = false
    this.pendingLink = this.followedLink
    this.lastLink = ''
  }

  async handleAppLink(link: string): Promise<void> {
    if (link === this.lastLink) return
    this.lastLink = link
    const load = strategies[typeOf(link)]
    if (!load) return inAppLogUtil.logError(`No page of the app is behind ${link}`)
    const follow = await load()
    appLinks.done()
    this.followedLink = link
    await follow(link)
    this.followedLink = undefined
  }

  private deliver(link: string): void {
    if (this.isReady) void this.handleAppLink(link)
    else this.pendingLink = link
  }
}

export const GlobalAppLinkUtils = new AppLinkIntake()

/** The first test that holds decides. */
export function typeOf(link: string): AppLinkType {
  if (/^zorvi:\/\/.*\/(chat|fun|zorvi)$/.test(link)) return 'singular'
  if (!/^(http|zorvi)/.test(link)) return 'unknown'
  if (/\/(g|v|game|userinfo)\//.test(link)) return 'groupsShare'
  if (link.includes('/referral/')) return 'referral'
  return link.includes('/filter/') ? 'templateShare' : 'unknown'
}
