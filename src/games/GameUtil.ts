import { AnalyticsManager } from '../core/AnalyticsManager'
import { showInfoToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { S } from '../l10n/S'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'

export const GameUtil = {
  /** What the back end says about paying for a game. Some of it leads to the membership page. */
  async navigateByCode(code: string, sence?: string): Promise<void> {
    if (code !== 'insufficient_grade' && code !== 'insufficient_points') return
    if (sence) locator.maybeFind(AnalyticsManager)?.event(AnalyticEvent.creditInfSub, { sence })
    showInfoToast(S.current.subscribeToGetMorePremiumFeatures)
  },
}
