// biome-ignore lint/suspicious/noExplicitAny: any constructor identifies its events
type EventClass<T> = abstract new (...args: any[]) => T
type Listener = (event: never) => void

/**
 * App-wide events between features that don't know each other. Listeners run in a microtask, in the order in which they
 * subscribed. An event without listeners is lost.
 */
export class EventBus {
  private readonly listeners = new Map<unknown, Set<Listener>>()

  /** Listens to events of exactly this class, not of its subclasses. Returns an unsubscribe function. */
  on<T extends object>(type: EventClass<T>, listener: (event: T) => void): () => void {
    return this.subscribe(type, listener)
  }

  /** Listens to all events that are plain strings. Returns an unsubscribe function. */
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
    // The wrapper makes a function that subscribes twice count as two listeners.
    const wrapper: Listener = (event) => listener(event)
    const listeners = this.listeners.get(type) ?? new Set()
    this.listeners.set(type, listeners.add(wrapper))
    return () => listeners.delete(wrapper)
  }
}

export const eventBus = new EventBus()
