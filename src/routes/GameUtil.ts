import { AnalyticsManager } from '../core/AnalyticsManager'
import { locator } from '../core/ServiceLocator'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { plansPage } from './plansPage'

export const GameUtil = {
  /** Opens the plans page if the back end refused a game because the user lacks credits or a plan. */
  async navigateByCode(code: string, scene?: string): Promise<void> {
    if (code !== 'insufficient_grade' && code !== 'insufficient_points') return
    if (scene) locator.maybeFind(AnalyticsManager)?.event(AnalyticEvent.creditInfSub, { sence: scene })
    if ((await plansPage.open()) && scene) {
      locator.maybeFind(AnalyticsManager)?.event(AnalyticEvent.creditInfSubSuccess, { sence: scene })
    }
  },
}
