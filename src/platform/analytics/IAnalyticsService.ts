/*
 * Declares how events, with optional read-only parameters, and the user's id are reported.
 */
import type { AnalyticEvent } from './AnalyticEvent'

export type AnalyticParams = Readonly<Record<string, unknown>>

export interface IAnalyticsService {
  trackEvent(event: AnalyticEvent, params?: AnalyticParams): void
  setUserId(userId: string): void
}
