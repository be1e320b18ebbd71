/** Optional life-cycle hooks of a registered service. */
export interface Service {
  /** Runs synchronously in `put`. */
  onInit?(): void
  /** Runs in a microtask after `put`, when the caller has finished its own setup. */
  onReady?(): void
  onClose?(): void
}

// biome-ignore lint/suspicious/noExplicitAny: any constructor identifies its service
type ServiceClass<T> = abstract new (...args: any[]) => T

/** Registry of the app's long-lived objects, by class and, if a class has several, by tag. */
export class ServiceLocator {
  private readonly services = new Map<unknown, Map<string, object>>()

  /** Creates and registers a service. If there is one already, returns that instance. */
  put<T extends object>(type: ServiceClass<T>, create: () => T, tag = ''): T {
    const existing = this.maybeFind(type, tag)
    if (existing) return existing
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

  /** Code that holds a reference can keep using the instance. */
  delete(type: ServiceClass<object>, tag = ''): void {
    const service: Service | undefined = this.maybeFind(type, tag)
    this.services.get(type)?.delete(tag)
    service?.onClose?.()
  }
}

export const locator = new ServiceLocator()
