import { FakeTelemetry } from '../telemetry/FakeTelemetry'

/** The attribution service, which finds out which campaign brought a user. */
export interface AttributionKit {
  setCustomUserId(id: string): void
  trackEvent(name: string, args?: Readonly<Record<string, unknown>>): void
}

/** Undefined unless the service's key and secret and the URL for `FakeTelemetry` are configured. */
export function createAttributionKit(userId: string | undefined): AttributionKit | undefined {
  const hasKeys = import.meta.env.VITE_ATTRIBUTION_KEY && import.meta.env.VITE_ATTRIBUTION_SECRET
  const sink = FakeTelemetry.fromEnvironment()
  if (!hasKeys || !sink) return undefined
  sink.send('attribution', 'start', { userId })
  return {
    setCustomUserId: (id) => sink.send('attribution', 'setCustomUserId', { id }),
    trackEvent: (name, args) => sink.send('attribution', name, args),
  }
}
