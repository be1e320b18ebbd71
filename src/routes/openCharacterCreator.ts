import { AnalyticsManager } from '../core/AnalyticsManager'
import { locator } from '../core/ServiceLocator'
import type { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { createGameCharacterPage } from './pages'

/** Opens it, and says where from. */
export function openCharacterCreator(from: AnalyticEvent): void {
  void createGameCharacterPage.open()
  locator.maybeFind(AnalyticsManager)?.event(from)
}
