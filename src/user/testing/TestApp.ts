/*
 * Gives a test fresh services on fake timers, with requests answered from a map that the test
 * fills. The constructor finishes the old timers, replaces the storage, analytics and reCAPTCHA
 * services, then hooks into the home page callback and the snack bar. A request reaches respondTo
 * through the fake back end, which looks up its path only then, so responses can be added after
 * construction. Toasts collect in a private list until takeToasts hands them over.
 */
import { reaction } from 'mobx'
import { vi } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ApiProvider } from '../../core/ApiProvider'
import type { Endpoint } from '../../core/api/endpoint'
import { snackBar } from '../../core/feedback/SnackBar'
import { ThrottleUtils } from '../../core/feedback/ThrottleUtils'
import { RecaptchaService } from '../../core/RecaptchaService'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { StorageService } from '../../core/StorageService'
import { ErrorResponse, type FakeEndpoint, fakeBackend } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import * as ownEndpoints from '../../model/person/ownEndpoints'
import * as signInEndpoints from '../../model/person/signInEndpoints'
import { getPlanAndCredits } from '../../model/plan/planEndpoints'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'

// Loaded before any test can create a TestApp, so toast texts are English.
await S.load('en')

const endpoints = [...Object.values(signInEndpoints), ...Object.values(ownEndpoints), getPlanAndCredits]

type FakeResponse = [status: number, body: object | string]

/** A phone right after the app has started, with a fake back end. Endpoints without a response are offline. */
export class TestApp {
  /**
   * Keyed by endpoint path, so endpoints that share a path also share the response.
   */
  readonly responses = new Map<string, FakeResponse>()
  readonly requests: ReturnType<typeof fakeBackend>
  /** Tracked events and user ids. */
  readonly analyticsEvents: string[] = []
  isHomeOpen = false
  readonly storage: StorageService
  readonly api: ApiProvider
  private readonly toasts: string[] = []

  constructor() {
    // Runs the remaining timers of the previous test.
    if (vi.isFakeTimers()) vi.runAllTimers()
    vi.useFakeTimers()
    for (const service of [StorageService, AnalyticsManager, RecaptchaService]) {
      locator.delete(service)
    }
    this.storage = locator.put(StorageService, () => new StorageService(new KeyValueStore()))
    this.requests = fakeBackend(
      ...endpoints.map((endpoint): FakeEndpoint => [endpoint, () => this.respondTo(endpoint)]),
    )
    this.api = locator.find(ApiProvider)
    locator.put(
      RecaptchaService,
      () => new RecaptchaService('key', async () => ({ execute: async () => 'proof' })),
    )
    const analytics = locator.put(AnalyticsManager, () => new AnalyticsManager())
    analytics.register('firebase', () => ({
      trackEvent: (event) => this.analyticsEvents.push(event),
      setUserId: (id) => this.analyticsEvents.push(`user ${id}`),
    }))
    // Throttling is tracked by key outside this object, so a sign-in in one test could otherwise
    // hold up the next test's.
    for (const key of ['accountLogin', 'googleLogin']) ThrottleUtils.reset(key)
    sessionLifecycle.openHomePage = () => {
      this.isHomeOpen = true
    }
    // A reaction skips the initial value, so only cards shown from now on are recorded. The check
    // on card ignores the moment when one disappears.
    reaction(
      () => snackBar.current,
      (card) => card && this.toasts.push(`${card.kind}: ${card.text}`),
    )
  }

  /** Runs all timers, then returns and removes the toasts that were shown so far. */
  takeToasts(): string[] {
    vi.runAllTimers()
    return this.toasts.splice(0)
  }

  private respondTo({ path, statusRange: [successStatus] }: Endpoint): object | string {
    const [status, body] = this.responses.get(path) ?? []
    // Without an entry, status is undefined and never matches, which gives an ErrorResponse
    // without a status. If the endpoint's success status is 200, [200, body] returns the body and
    // [404, body] an ErrorResponse.
    return status === successStatus ? body! : new ErrorResponse(status, body)
  }
}
