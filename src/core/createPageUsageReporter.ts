import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { AnalyticsManager } from './AnalyticsManager'
import { locator } from './ServiceLocator'

/**
 * Callback for `trackVisibleTime`: reports the time on a page to analytics, except for visits of less than a second.
 */
export const createPageUsageReporter =
  (page: 'group_list' | 'group_setting' | 'group_message') => (timeMs: number) => {
    const seconds = Math.trunc(timeMs / 1000)
    if (seconds === 0) return
    const params = { tazuri_usage_duration: seconds, tazuri_usage_page: page }
    locator.maybeFind(AnalyticsManager)?.event(AnalyticEvent.groupChatTazuriUsageDuration, params)
  }
