import type { AnalyticEvent } from './AnalyticEvent'

export type AnalyticParams = Readonly<Record<string, unknown>>

/** A service that receives analytics events. */
export interface IAnalyticsService {
  trackEvent(event: AnalyticEvent, params?: AnalyticParams): void
  setUserId(userId: string): void
}
