// biome-ignore lint/suspicious/noExplicitAny: any constructor identifies its events
type EventClass<T> = abstract new (...args: any[]) => T
type Listener = (event: never) => void

/**
 * App-wide notices between features that do not know each other. Nothing is kept: an event that nobody listens
 * to is gone. Listeners run after the firing code has finished its step, in the order of their subscription.
 */
export class EventBus {
  private readonly listeners = new Map<unknown, Set<Listener>>()

  /** Listens to exactly this class, not to classes derived from it. Returns the way to stop. */
  on<T extends object>(type: EventClass<T>, listener: (event: T) => void): () => void {
    return this.subscribe(type, listener)
  }

  /** The plain texts that travel on the bus; each listener picks the ones it knows. */
  onText(listener: (text: string) => void): () => void {
    return this.subscribe(String, listener)
  }

  fire(event: object | string): void {
    const type = typeof event === 'string' ? String : event.constructor
    for (const listener of this.listeners.get(type) ?? []) {
      queueMicrotask(() => {
        if (!this.listeners.get(type)?.has(listener)) return
        try {
          listener(event as never)
        } catch (error) {
          reportError(error)
        }
      })
    }
  }

  private subscribe(type: unknown, listener: Listener): () => void {
    // Wrapped, so that one function subscribed twice counts as two listeners.
    const own: Listener = (event) => listener(event)
    const listeners = this.listeners.get(type) ?? new Set()
    this.listeners.set(type, listeners.add(own))
    return () => listeners.delete(own)
  }
}

export const eventBus = new EventBus()
