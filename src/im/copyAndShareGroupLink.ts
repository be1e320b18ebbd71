import { AnalyticsManager } from '../core/AnalyticsManager'
import { Global } from '../core/environment/Global'
import { showCopiedSuccessToast, showFailToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { S } from '../l10n/S'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { clipboard } from '../platform/clipboard/clipboard'
import { browserShare } from '../platform/share/browserShare'

/** Invitation URL of a group. */
export const groupInvitationUrl = (shareCode: string): string =>
  `${Global.globalBaseUrl}/g/${encodeURIComponent(shareCode)}`

/** Copies the invitation link and opens the share sheet. Needs a user gesture, so call it in a tap handler. */
export async function copyAndShareGroupLink(shareCode: string): Promise<void> {
  locator.find(AnalyticsManager).event(AnalyticEvent.shareClickApp, { type: 'invite', to: 'other' })
  const url = groupInvitationUrl(shareCode)
  const copyResult = clipboard.write(url)
  const shareData = { url, title: S.current.shareLink }
  if (browserShare.canShare(shareData)) await browserShare.openShareSheet(shareData)
  else if (await copyResult) showCopiedSuccessToast(S.current.linkCopied)
  else showFailToast(S.current.shareFailed)
}
