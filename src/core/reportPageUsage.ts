import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { AnalyticsManager } from './AnalyticsManager'
import { locator } from './ServiceLocator'

/** For `whileInSight`: tells analytics how long a page was looked at, unless it was only a glance. */
export const reportPageUsage = (page: 'group_list' | 'group_setting' | 'group_message') => (time: number) => {
  const seconds = Math.trunc(time / 1000)
  if (seconds === 0) return
  const params = { tazuri_usage_duration: seconds, tazuri_usage_page: page }
  locator.maybeFind(AnalyticsManager)?.event(AnalyticEvent.groupChatTazuriUsageDuration, params)
}
