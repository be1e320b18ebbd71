import { EventSink } from '../telemetry/EventSink'

/** The analytics service itself: it takes plain values only. */
export interface AnalyticsKit {
  setUserId(id: string): void
  logEvent(name: string, params?: Record<string, string | number | boolean>): void
}

/** Undefined when the settings name no service. */
export function createAnalyticsKit(): AnalyticsKit | undefined {
  const sink = EventSink.fromSettings()
  return (
    sink && {
      setUserId: (id) => sink.send('analytics', 'setUserId', { id }),
      logEvent: (name, params) => sink.send('analytics', name, params),
    }
  )
}
