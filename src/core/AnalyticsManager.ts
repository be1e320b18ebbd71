/*
 * Fans out each event to the registered services, which translate it for their SDKs. `onInit` has
 * to run first: it reads the user id from storage and registers the services whose kits are
 * available, and events sent before that reach nobody, as nothing is queued. `event`, `eventTo`
 * and `setUserId` all end in `callServices`, which isolates the services from each other's errors.
 */
import type { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { createAnalyticsKit } from '../platform/analytics/AnalyticsKit'
import type { AnalyticParams, IAnalyticsService } from '../platform/analytics/IAnalyticsService'
import { createAttributionKit } from '../platform/attribution/AttributionKit'
import { FirebaseService } from './analytics/FirebaseService'
import { SingularService } from './analytics/SingularService'
import { locator } from './ServiceLocator'
import { StorageService } from './StorageService'

export type AnalyticsProvider = 'singular' | 'firebase'

/** Sends events to all analytics services. Skips services that aren't set up, and catches their errors. */
export class AnalyticsManager {
  private readonly services = new Map<AnalyticsProvider, IAnalyticsService>()

  onInit(): void {
    const userId = locator.find(StorageService).getUserInfoData().id
    this.register('singular', () => {
      const kit = createAttributionKit(userId)
      // No kit means no service: `create` then returns undefined, which `register` skips.
      return kit && new SingularService(kit)
    })
    this.register('firebase', () => {
      const kit = createAnalyticsKit()
      return kit && new FirebaseService(kit, userId)
    })
  }

  register(provider: AnalyticsProvider, create: () => IAnalyticsService | undefined): void {
    try {
      // Inside the `try`, so that a kit that throws while it's being created only costs its own
      // service.
      const service = create()
      if (service) this.services.set(provider, service)
    } catch (error) {
      console.debug(`Analytics service AnalyticsProvider.${provider} not available: ${error}`)
    }
  }

  event(event: AnalyticEvent, params?: AnalyticParams): void {
    this.callServices([...this.services.values()], 'tracking event', (service) =>
      service.trackEvent(event, params),
    )
  }

  /** Sends the event to these services only. */
  eventTo(providers: AnalyticsProvider[], event: AnalyticEvent): void {
    this.callServices(this.getServices(providers), 'tracking event', (service) => service.trackEvent(event))
  }

  setUserId(userId: string): void {
    this.callServices([...this.services.values()], 'setting user ID', (service) => service.setUserId(userId))
  }

  /**
   * Returns the services in registration order, whatever the order of `providers`, and leaves out
   * those that aren't registered.
   */
  getServices(providers: AnalyticsProvider[]): IAnalyticsService[] {
    return [...this.services]
      .filter(([provider]) => providers.includes(provider))
      .map(([, service]) => service)
  }

  private callServices(
    services: IAnalyticsService[],
    activity: string,
    notify: (service: IAnalyticsService) => void,
  ): void {
    for (const service of services) {
      // The `try` is inside the loop, so the remaining services are still called after one throws.
      try {
        notify(service)
      } catch (error) {
        console.debug(`Error ${activity} in service: ${error}`)
      }
    }
  }
}
