import { reaction } from 'mobx'
import { vi } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ApiProvider } from '../../core/ApiProvider'
import type { Call } from '../../core/api/call'
import { snackBar } from '../../core/feedback/SnackBar'
import { ThrottleUtils } from '../../core/feedback/ThrottleUtils'
import { RecaptchaService } from '../../core/RecaptchaService'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { StorageService } from '../../core/StorageService'
import { type Fake, fakeBackend, Refusing } from '../../core/testing/fakeBackend'
import { S } from '../../l10n/S'
import * as ownCalls from '../../model/person/ownCalls'
import * as signInCalls from '../../model/person/signInCalls'
import { getRemaining } from '../../model/plan/planCalls'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'

await S.load('en')

const calls = [...Object.values(signInCalls), ...Object.values(ownCalls), getRemaining]

type Answer = [status: number, body: object | string]

/** A phone that has just been started, with a back end that answers as told; offline where it was told nothing. */
export class TestPhone {
  readonly answers = new Map<string, Answer>()
  readonly requests: ReturnType<typeof fakeBackend>
  /** What was counted; events for the attribution service alone begin with "singular: ". */
  readonly events: string[] = []
  isHome = false
  readonly storage: StorageService
  readonly api: ApiProvider
  private readonly shown: string[] = []

  constructor() {
    // What the last phone still wanted to say is not this one's business.
    if (vi.isFakeTimers()) vi.runAllTimers()
    vi.useFakeTimers()
    for (const service of [StorageService, AnalyticsManager, RecaptchaService]) {
      locator.delete(service)
    }
    this.storage = locator.put(StorageService, () => new StorageService(new KeyValueStore()))
    this.requests = fakeBackend(...calls.map((call): Fake => [call, () => this.answerTo(call)]))
    this.api = locator.find(ApiProvider)
    locator.put(
      RecaptchaService,
      () => new RecaptchaService('key', async () => ({ execute: async () => 'proof' })),
    )
    const analytics = locator.put(AnalyticsManager, () => new AnalyticsManager())
    analytics.register('firebase', () => ({
      event: (event) => this.events.push(event),
      setUserId: (id) => this.events.push(`user ${id}`),
    }))
    for (const key of ['accountLogin', 'googleLogin']) ThrottleUtils.reset(key)
    session.openHome = () => {
      this.isHome = true
    }
    reaction(
      () => snackBar.current,
      (card) => card && this.shown.push(`${card.kind}: ${card.text}`),
    )
  }

  /** What the user has been told until now, in order. */
  get notices(): string[] {
    vi.runAllTimers()
    return this.shown.splice(0)
  }

  private answerTo({ path, statuses: [usual] }: Call): object | string {
    const [status, body] = this.answers.get(path) ?? []
    return status === usual ? body! : new Refusing(status, body)
  }
}
