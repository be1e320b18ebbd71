import { AnalyticsManager } from '../core/AnalyticsManager'
import { Global } from '../core/environment/Global'
import { showCopiedSuccessToast, showFailToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { S } from '../l10n/S'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { clipboard } from '../platform/clipboard/clipboard'
import { browserShare } from '../platform/share/browserShare'

/** The address that invites into a group. */
export const groupLink = (shareCode: string): string =>
  `${Global.globalBaseUrl}/g/${encodeURIComponent(shareCode)}`

/** Hands the invitation to another app. Call it from a tap. It is on the clipboard then, whatever the user decides. */
export async function shareGroupLink(shareCode: string): Promise<void> {
  locator.find(AnalyticsManager).event(AnalyticEvent.shareClickApp, { type: 'invite', to: 'other' })
  const url = groupLink(shareCode)
  const copying = clipboard.write(url)
  const shared = { url, title: S.current.shareLink }
  if (browserShare.canShare(shared)) await browserShare.openShareSheet(shared)
  else if (await copying) showCopiedSuccessToast(S.current.linkCopied)
  else showFailToast(S.current.shareFailed)
}
