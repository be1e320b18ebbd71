import { FakeTelemetry } from '../telemetry/FakeTelemetry'

/** The analytics service, which only accepts primitive values. */
export interface AnalyticsKit {
  setUserId(id: string): void
  logEvent(name: string, params?: Record<string, string | number | boolean>): void
}

/** Undefined if no service is configured. */
export function createAnalyticsKit(): AnalyticsKit | undefined {
  const sink = FakeTelemetry.fromEnvironment()
  return (
    sink && {
      setUserId: (id) => sink.send('analytics', 'setUserId', { id }),
      logEvent: (name, params) => sink.send('analytics', name, params),
    }
  )
}
