/*
 * Fetches a group's share code, keeps it, and builds from it a link to share. `load` may be called
 * early; `shareWithAnotherApp` calls it again, which makes no request once a code is there. Where
 * the browser cannot share, the link is copied instead, and a toast tells how that went.
 */
import { AnalyticsManager } from '../../../core/AnalyticsManager'
import { ask } from '../../../core/api/ask'
import { Global } from '../../../core/environment/Global'
import { showCopiedSuccessToast, showFailToast } from '../../../core/feedback/toastUtil'
import { locator } from '../../../core/ServiceLocator'
import { S } from '../../../l10n/S'
import { getGroupInfo } from '../../../model/group/groupCalls'
import { AnalyticEvent } from '../../../platform/analytics/AnalyticEvent'
import { clipboard } from '../../../platform/clipboard/clipboard'
import { browserShare } from '../../../platform/share/browserShare'

/** The link by which others join a group. */
export class GroupInvitation {
  /**
   * Empty until a request has brought a code, which is also how `load` knows that it must ask.
   */
  private shareCode = ''

  constructor(private readonly imGroupId: string) {}

  /** Do it before the user wants to share: the browser allows that only right after a tap. */
  async load(): Promise<void> {
    if (this.shareCode) return
    const { answer } = await ask(getGroupInfo, { third_chat_group_id: this.imGroupId })
    // A failed request and a group without a code both leave an empty string, so the next call
    // tries again.
    this.shareCode = answer?.data?.share_code || ''
  }

  async shareWithAnotherApp(): Promise<void> {
    locator.find(AnalyticsManager).event(AnalyticEvent.shareClickApp, { type: 'invite', to: 'other' })
    await this.load()
    if (!this.shareCode) return showFailToast(S.current.shareFailed)
    // Encoding keeps the code within one part of the path: 'a/b' becomes 'a%2Fb'.
    const url = `${Global.globalBaseUrl}/g/${encodeURIComponent(this.shareCode)}`
    const shared = { url, title: S.current.shareLink }
    if (browserShare.canShare(shared)) await browserShare.withAnyApp(shared)
    else if (await clipboard.write(url)) showCopiedSuccessToast(S.current.linkCopied)
    else showFailToast(S.current.shareFailed)
  }
}
