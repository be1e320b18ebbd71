import { reaction } from 'mobx'
import { vi } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ApiProvider } from '../../core/ApiProvider'
import type { Endpoint } from '../../core/api/endpoint'
import { snackBar } from '../../core/feedback/SnackBar'
import { ThrottleUtils } from '../../core/feedback/ThrottleUtils'
import { RecaptchaService } from '../../core/RecaptchaService'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { StorageService } from '../../core/StorageService'
import { ErrorResponse, type FakeEndpoint, fakeBackend } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import * as ownCalls from '../../model/person/ownCalls'
import * as signInCalls from '../../model/person/signInCalls'
import { getPlanAndCredits } from '../../model/plan/planCalls'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'

await S.load('en')

const endpoints = [...Object.values(signInCalls), ...Object.values(ownCalls), getPlanAndCredits]

type FakeResponse = [status: number, body: object | string]

/** A phone that has just been started, with a back end that answers as told; offline where it was told nothing. */
export class TestApp {
  readonly responses = new Map<string, FakeResponse>()
  readonly requests: ReturnType<typeof fakeBackend>
  /** What was counted; events for the attribution service alone begin with "singular: ". */
  readonly analyticsEvents: string[] = []
  isHomeOpen = false
  readonly storage: StorageService
  readonly api: ApiProvider
  private readonly toasts: string[] = []

  constructor() {
    // What the last phone still wanted to say is not this one's business.
    if (vi.isFakeTimers()) vi.runAllTimers()
    vi.useFakeTimers()
    for (const service of [StorageService, AnalyticsManager, RecaptchaService]) {
      locator.delete(service)
    }
    this.storage = locator.put(StorageService, () => new StorageService(new KeyValueStore()))
    this.requests = fakeBackend(...endpoints.map((call): FakeEndpoint => [call, () => this.respondTo(call)]))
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
    for (const key of ['accountLogin', 'googleLogin']) ThrottleUtils.reset(key)
    session.openHomePage = () => {
      this.isHomeOpen = true
    }
    reaction(
      () => snackBar.current,
      (card) => card && this.toasts.push(`${card.kind}: ${card.text}`),
    )
  }

  /** What the user has been told until now, in order. */
  get takeToasts(): string[] {
    vi.runAllTimers()
    return this.toasts.splice(0)
  }

  private respondTo({ path, statusRange: [usual] }: Endpoint): object | string {
    const [status, body] = this.responses.get(path) ?? []
    return status === usual ? body! : new ErrorResponse(status, body)
  }
}
