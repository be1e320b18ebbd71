import { maskSecrets } from './maskSecrets'

/**
 * Stands in for the outside services that gather events and errors: what they would get goes to the console and to
 * the back end, where tests read it. Without its address in the settings there is none.
 */
export class EventSink {
  static fromSettings(): EventSink | undefined {
    const address: string | undefined = import.meta.env.VITE_EVENTS
    return address ? new EventSink(address) : undefined
  }

  private constructor(private readonly address: string) {}

  send(service: 'analytics' | 'attribution' | 'crashes', name: string, details: object = {}): void {
    console.debug(`${service}: ${name}`, maskSecrets(details))
    const body = JSON.stringify({ service, name, details })
    const headers = { 'Content-Type': 'application/json' }
    // After what the user waits for. It survives the closing of the page; a lost event is nobody's loss.
    setTimeout(() => fetch(this.address, { method: 'POST', headers, body, keepalive: true }).catch(() => {}))
  }
}
