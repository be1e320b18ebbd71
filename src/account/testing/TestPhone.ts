import { reaction } from 'mobx'
import { vi } from 'vitest'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ApiProvider } from '../../core/ApiProvider'
import { snackBar } from '../../core/feedback/SnackBar'
import { ThrottleUtils } from '../../core/feedback/ThrottleUtils'
import { RecaptchaService } from '../../core/RecaptchaService'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { StorageService } from '../../core/StorageService'
import { S } from '../../l10n/S'
import { KeyValueStore } from '../../platform/storage/KeyValueStore'

await S.load('en')

type Answer = [status: number, body: object | string]

/** A phone that has just been started, with a back end that answers as told; offline where it was told nothing. */
export class TestPhone {
  readonly answers = new Map<string, Answer>()
  readonly requests: [path: string, body: Record<string, unknown>][] = []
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
    vi.stubGlobal('location', { origin: 'https://zorvi.test' })
    vi.stubGlobal('fetch', async (url: URL, { body }: { body?: string }) => {
      this.requests.push([url.pathname, body ? JSON.parse(body) : {}])
      const answer = this.answers.get(url.pathname)
      if (!answer) throw new TypeError('Failed to fetch')
      const [status, content] = answer
      return new Response(typeof content === 'string' ? content : JSON.stringify(content), { status })
    })
    for (const service of [StorageService, ApiProvider, AnalyticsManager, RecaptchaService]) {
      locator.delete(service)
    }
    this.storage = locator.put(StorageService, () => new StorageService(new KeyValueStore()))
    this.api = locator.put(ApiProvider, () => new ApiProvider())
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
}
