/*
 * Opens `createGameCharacterPage` and reports `source` without waiting for the page; where no
 * `AnalyticsManager` is found, nothing is reported.
 */
import { AnalyticsManager } from '../core/AnalyticsManager'
import { locator } from '../core/ServiceLocator'
import type { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { createGameCharacterPage } from './pages'

export function openCharacterCreator(source: AnalyticEvent): void {
  void createGameCharacterPage.open()
  locator.maybeFind(AnalyticsManager)?.event(source)
}
