import type { AnalyticEvent } from './AnalyticEvent'

export type AnalyticParams = Readonly<Record<string, unknown>>

/** One of the services that count what people do. */
export interface IAnalyticsService {
  trackEvent(event: AnalyticEvent, params?: AnalyticParams): void
  setUserId(userId: string): void
}
