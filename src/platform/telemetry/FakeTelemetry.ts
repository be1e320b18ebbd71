import { maskSecrets } from './maskSecrets'

/** Delay before waiting for an idle page, in ms. While messages are loading, the page is briefly idle, too. */
const sendDelay = 1000
/** Sends events after this time, in ms, even if the page is never idle. */
const maxIdleDelay = 10_000
const unsentEvents: (() => void)[] = []

/**
 * Replaces the external analytics, attribution and crash reporting services. Logs events to the console and sends them
 * to the back end, where tests read them.
 */
export class FakeTelemetry {
  /** Undefined if no URL is configured. */
  static fromEnvironment(): FakeTelemetry | undefined {
    const url: string | undefined = import.meta.env.VITE_EVENTS
    return url ? new FakeTelemetry(url) : undefined
  }

  private constructor(private readonly url: string) {}

  send(service: 'analytics' | 'attribution' | 'crashes', name: string, details: object = {}): void {
    const body = JSON.stringify({ service, name, details })
    const headers = { 'Content-Type': 'application/json' }
    // `keepalive` lets the request finish after the page was closed. Failed requests are ignored.
    const options = { method: 'POST', headers, body, keepalive: true }
    unsentEvents.push(() => {
      console.debug(`${service}: ${name}`, maskSecrets(details))
      fetch(this.url, options).catch(() => {})
    })
    // The browser may stop a hidden page at any time.
    if (document.hidden) flushEvents()
    // The first unsent event schedules sending all of them.
    if (unsentEvents.length !== 1) return
    // Let requests that the user is waiting for go first, but don't wait any longer once the page gets hidden.
    setTimeout(() => requestIdleCallback(flushEvents, { timeout: maxIdleDelay }), sendDelay)
    document.addEventListener('visibilitychange', flushEvents, { once: true })
  }
}

function flushEvents(): void {
  for (const send of unsentEvents.splice(0)) send()
}
