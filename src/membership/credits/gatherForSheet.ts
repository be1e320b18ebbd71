/*
 * Decides whether the sheet about missing credits may open, and hands over what it displays. Each
 * call reports that the credits ran out, but a call that finds the sheet open or another call in
 * progress ends there with undefined. Otherwise a loading indicator covers the wait, and a missing
 * plan leads to a toast instead of data.
 */
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { currentUserId } from '../../core/currentUserId'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import type { PlanInfoModel } from '../../model/plan/PlanInfoModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { GlobalNetUtils } from '../GlobalNetUtils'

let isGathering = false

/** What the sheet about missing credits has to show; undefined when it can't or needn't be opened. */
export async function gatherForSheet(
  scene: string,
  isOpen: () => boolean,
): Promise<{ plan: PlanInfoModel; canInvite: boolean } | undefined> {
  const analytics = locator.find(AnalyticsManager)
  analytics.event(AnalyticEvent.creditsInsufficientShow, { platform: 'app', user_id: currentUserId() })
  if (isGathering || isOpen()) return undefined
  isGathering = true
  LoadingUtil.show()
  const plan = await GlobalNetUtils.onRequestUserRemaining().catch(() => undefined)
  LoadingUtil.dismiss()
  isGathering = false
  if (!plan) {
    showFailToast(S.current.requestTimedOutPleaseTryAgain)
    return undefined
  }
  // Sent only when a plan is handed over, unlike the event at the start.
  analytics.event(AnalyticEvent.creditInfPop, { sence: scene })
  return { plan, canInvite: true }
}
