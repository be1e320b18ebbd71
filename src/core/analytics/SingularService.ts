/*
 * Passes analytics events and the user id straight on to an attribution kit, so that callers of
 * the analytics interface reach it without depending on it.
 */
import type { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import type { AnalyticParams, IAnalyticsService } from '../../platform/analytics/IAnalyticsService'
import type { AttributionKit } from '../../platform/attribution/AttributionKit'

export class SingularService implements IAnalyticsService {
  constructor(private readonly kit: AttributionKit) {}

  trackEvent(event: AnalyticEvent, params?: AnalyticParams): void {
    this.kit.trackEvent(event, params)
  }

  setUserId(userId: string): void {
    this.kit.setCustomUserId(userId)
  }
}
