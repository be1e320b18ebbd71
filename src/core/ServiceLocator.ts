/** A service that wants to know of its own registration and removal. */
export interface Service {
  /** Runs inside `put`, before anybody can find the service. */
  onInit?(): void
  /** Runs in the task after the registration, when the opener's own set-up is through. */
  onReady?(): void
  onClose?(): void
}

// biome-ignore lint/suspicious/noExplicitAny: any constructor identifies its service
type ServiceClass<T> = abstract new (...args: any[]) => T

/** Where the long-lived objects of the app find each other, by class and, where there are several, by tag. */
export class ServiceLocator {
  private readonly services = new Map<unknown, Map<string, object>>()

  /** Keeps the first registration: a second `put` returns the one already there. */
  put<T extends object>(type: ServiceClass<T>, create: () => T, tag = ''): T {
    const present = this.maybeFind(type, tag)
    if (present) return present
    const service: T & Service = create()
    const byTag = this.services.get(type) ?? new Map<string, object>()
    this.services.set(type, byTag.set(tag, service))
    service.onInit?.()
    queueMicrotask(() => {
      if (byTag.get(tag) === service) service.onReady?.()
    })
    return service
  }

  find<T extends object>(type: ServiceClass<T>, tag = ''): T {
    const service = this.maybeFind(type, tag)
    if (!service)
      throw new Error(`${type.name}${tag && ` "${tag}"`} is not registered yet: put it before use`)
    return service
  }

  maybeFind<T extends object>(type: ServiceClass<T>, tag = ''): T | undefined {
    return this.services.get(type)?.get(tag) as T | undefined
  }

  isRegistered(type: ServiceClass<object>, tag = ''): boolean {
    return this.maybeFind(type, tag) !== undefined
  }

  /** The instance may still be in use by whoever holds it; it is only no longer found. */
  delete(type: ServiceClass<object>, tag = ''): void {
    const service: Service | undefined = this.maybeFind(type, tag)
    this.services.get(type)?.delete(tag)
    service?.onClose?.()
  }
}

export const locator = new ServiceLocator()
