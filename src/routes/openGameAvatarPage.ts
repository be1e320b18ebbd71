/*
 * Opens `gameAvatarPage` without awaiting it, so `source` is reported at once, provided that an
 * `AnalyticsManager` is found.
 */
import { AnalyticsManager } from '../core/AnalyticsManager'
import { locator } from '../core/ServiceLocator'
import type { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { gameAvatarPage } from './pages'

export function openGameAvatarPage(source: AnalyticEvent): void {
  void gameAvatarPage.open()
  locator.maybeFind(AnalyticsManager)?.event(source)
}
