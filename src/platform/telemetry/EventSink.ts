import { maskSecrets } from './maskSecrets'

/** A page is idle for moments while it waits for the messages, too. */
const sendDelay = 1000
/** A page that is never idle sends all the same. */
const maxIdleDelay = 10_000
const unsentEvents: (() => void)[] = []

/**
 * Stands in for the outside services that gather events and errors: what they would get goes to the console and to
 * the back end, where tests read it. Without its address in the settings there is none.
 */
export class EventSink {
  static fromSettings(): EventSink | undefined {
    const address: string | undefined = import.meta.env.VITE_EVENTS
    return address ? new EventSink(address) : undefined
  }

  private constructor(private readonly url: string) {}

  send(service: 'analytics' | 'attribution' | 'crashes', name: string, details: object = {}): void {
    const body = JSON.stringify({ service, name, details })
    const headers = { 'Content-Type': 'application/json' }
    // It survives the closing of the page; a lost event is nobody's loss.
    const request = { method: 'POST', headers, body, keepalive: true }
    unsentEvents.push(() => {
      console.debug(`${service}: ${name}`, maskSecrets(details))
      fetch(this.url, request).catch(() => {})
    })
    // Out of sight the page may be stopped at any moment.
    if (document.hidden) flushEvents()
    if (unsentEvents.length !== 1) return
    // After what the user waits for; a page that is left may not get to it any more.
    setTimeout(() => requestIdleCallback(flushEvents, { timeout: maxIdleDelay }), sendDelay)
    document.addEventListener('visibilitychange', flushEvents, { once: true })
  }
}

function flushEvents(): void {
  for (const send of unsentEvents.splice(0)) send()
}
