import { packageInfo } from '../platform/package/packageInfo'
import { maskSecrets } from '../platform/telemetry/maskSecrets'
import { IdempotencyKeys } from './api/IdempotencyKeys'
import { isFinalResponse } from './api/isFinalResponse'
import { currentUserId } from './currentUserId'
import { DeviceUtil } from './DeviceUtil'
import { Global } from './environment/Global'
import { FirebaseCrashlyticsTools } from './FirebaseCrashlyticsTools'
import { locator } from './ServiceLocator'
import { session } from './Session'
import { StorageService } from './StorageService'

export interface ApiResponse {
  /** Absent when no answer arrived; `statusText` tells why then. */
  status?: number
  statusText: string
  headers: Headers
  text: string
  /** The decoded answer, if it is a JSON object; a list is only in `text`. */
  body?: Record<string, unknown>
}

export interface ApiOptions {
  query?: Record<string, string | number | boolean>
  /** In milliseconds; 30 seconds unless given. */
  timeout?: number
  /** Done again whenever it is asked, also when an answer got lost. */
  isIdempotent?: boolean
  /** Done once under this name, however often it is asked; unless given, the same question has the same one. */
  idempotencyKey?: string | undefined
}

/** Their 401 means a wrong password, not an ended session. */
const passwordSignInPaths = ['login_by_userphone', 'token_by_email']

/** The way to the back end. A request never throws: look at the reply's status. */
export class ApiProvider {
  /** The value of the Authorization header; absent while nobody is signed in. */
  token: string | undefined
  /** While set, a 401 starts no sign-out. */
  isLoggingOut = false

  private readonly baseUrl = Global.globalBaseUrl
  private readonly idempotencyKeys = new IdempotencyKeys()

  /** The language of the interface; the languages lie in a room above, which fills this in. */
  static getLanguageCode: () => string = () => ''

  /** Somebody has signed in. */
  setToken(accessToken: string): void {
    this.token = `Bearer ${accessToken}`
    this.isLoggingOut = false
    FirebaseCrashlyticsTools.setCrashlyticsUserInfo()
  }

  /** A sign-out is under way: a 401 that arrives meanwhile must not start another. */
  setIsLoggingOut(): void {
    this.isLoggingOut = true
  }

  /** Forgets who was signed in. It neither opens a page nor ends connections; `signOut` does it all. */
  clearToken(): void {
    session.unregisterPushToken(this.token ?? '')
    this.token = undefined
    locator.find(StorageService).clearUserData()
    FirebaseCrashlyticsTools.clearFirebaseCrashlytics()
    session.removeControllers()
  }

  /** What every request carries; also for those that can't go through this class. */
  requestHeaders(): Record<string, string> {
    return {
      Authorization: this.token ?? '',
      'X-User-Language': ApiProvider.getLanguageCode(),
      'User-Agent': this.getUserAgent(),
      'X-App-Version': packageInfo.version,
      // A header takes no other characters, and a maker's name may have some.
      'X-App-Model': DeviceUtil.getDeviceModel().replace(/[^ -~]/g, ''),
      'X-App-Timezone': this.getTimezone(),
      'X-App': 'rilk',
    }
  }

  /** Chromium sends its own in place of this one. */
  getUserAgent(): string {
    const { applicationId, buildNumber } = packageInfo
    if (applicationId === import.meta.env.VITE_APPLICATION_ID_MAIN)
      return `Zorvi/Android Build/${buildNumber}`
    if (applicationId === import.meta.env.VITE_APPLICATION_ID_USA)
      return `Zorvi_usa/Android Build/${buildNumber}`
    return 'Zorvi/Android'
  }

  getTimezone(): string {
    // A phone takes a tenth of a second for the first `DateTimeFormat`, and this is wanted at the start.
    const zone = globalThis.Temporal?.Now.timeZoneId() ?? Intl.DateTimeFormat().resolvedOptions().timeZone
    return zone || 'UTC'
  }

  /** Declared calls go through `ask`, which comes here. */
  async request(
    method: string,
    path: string,
    body?: object,
    { query, timeout = 30_000, isIdempotent = false, idempotencyKey }: ApiOptions = {},
  ): Promise<ApiResponse> {
    const { token } = this
    const url = new URL(this.baseUrl + path)
    for (const [key, value] of Object.entries(query ?? {})) url.searchParams.set(key, String(value))
    const asked = JSON.stringify([method, url, body, token])
    const name = idempotencyKey ?? this.idempotencyKeys.keyFor(asked)
    const isNamed = method !== 'GET' && !isIdempotent
    try {
      const response = await fetch(url, {
        method,
        headers: {
          ...(body && { 'Content-Type': 'application/json; charset=utf-8' }),
          // A back end elsewhere may allow only the headers that it knows.
          ...(isNamed && url.origin === location.origin && { 'X-Request-Id': name }),
          ...this.requestHeaders(),
        },
        body: body && JSON.stringify(body),
        signal: AbortSignal.timeout(timeout),
      })
      const { status, statusText, headers, ok } = response
      const text = await response.text()
      // Not by its type: some servers call an empty answer a page, too.
      if (ok && /^\s*<(!doctype|html)/i.test(text)) throw new Error('A web page in place of an answer')
      const reply = { status, statusText, headers, ...parseBody(text) }
      this.idempotencyKeys.recordOutcome(asked, name, isFinalResponse(reply))
      if (import.meta.env.MODE === 'development') {
        console.debug(`${method} ${url.pathname} ${status}`, maskSecrets({ body, reply: reply.body }))
      }
      if (status === 401 && !passwordSignInPaths.some((name) => url.pathname.includes(name)))
        this.handleUnauthorized(token)
      return reply
    } catch (error) {
      this.idempotencyKeys.recordOutcome(asked, name, false)
      return { statusText: String(error), headers: new Headers(), text: '' }
    }
  }

  /** The late answer to an earlier user's request says nothing about the one who is signed in now. */
  private handleUnauthorized(token: string | undefined): void {
    if (this.isLoggingOut || token !== this.token) return
    this.isLoggingOut = true
    if (!token) return
    const { isAccountDeletionPending: deleteAccount } = locator.find(StorageService)
    const userId = currentUserId()
    try {
      session.openSignInPage({ hasExpired: !deleteAccount })
      this.clearToken()
      const released = session.cleanUpSession({ deleteAccount })
      if (deleteAccount) void released.then(() => session.eraseLocalData(userId))
    } catch (error) {
      reportError(error)
    }
  }
}

function parseBody(text: string): Pick<ApiResponse, 'text' | 'body'> {
  try {
    const value: unknown = JSON.parse(text)
    const isObject = typeof value === 'object' && value !== null && !Array.isArray(value)
    return isObject ? { text, body: value as Record<string, unknown> } : { text }
  } catch {
    return { text }
  }
}
