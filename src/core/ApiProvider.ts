import { packageInfo } from '../platform/package/packageInfo'
import { maskSecrets } from '../platform/telemetry/maskSecrets'
import { IdempotencyKeys } from './api/IdempotencyKeys'
import { isRetryable } from './api/isRetryable'
import { currentUserId } from './currentUserId'
import { DeviceUtil } from './DeviceUtil'
import { Global } from './environment/Global'
import { FirebaseCrashlyticsTools } from './FirebaseCrashlyticsTools'
import { locator } from './ServiceLocator'
import { sessionLifecycle } from './SessionLifecycle'
import { StorageService } from './StorageService'

export interface ApiResponse {
  /** Undefined if there was no usable response. `statusText` then says why. */
  status?: number
  statusText: string
  headers: Headers
  text: string
  /** The parsed JSON if it's an object. Arrays are only in `text`. */
  body?: Record<string, unknown>
}

export interface ApiOptions {
  query?: Record<string, string | number | boolean>
  /** In ms. 30 seconds by default. */
  timeout?: number
  /** Running the request twice does no harm, so it doesn't need an idempotency key. */
  isRepeatable?: boolean
  /**
   * The back end runs requests with the same key only once. By default, the key is reused when an unanswered request is
   * repeated.
   */
  idempotencyKey?: string | undefined
}

/** A 401 from these means a wrong password, not an expired session. */
const passwordSignInPaths = ['login_by_userphone', 'token_by_email']

/** HTTP client for the back end. `request` never throws, so check the response's `status`. */
export class ApiProvider {
  /** Value of the Authorization header. Undefined while signed out. */
  token: string | undefined
  /** While true, a 401 doesn't start another sign-out. */
  isLoggingOut = false

  private readonly baseUrl = Global.globalBaseUrl
  private readonly idempotencyKeys = new IdempotencyKeys()

  /** The UI language. Set at startup, because `core` can't import `l10n`. */
  static getLanguageCode: () => string = () => ''

  setToken(accessToken: string): void {
    this.token = `Bearer ${accessToken}`
    this.isLoggingOut = false
    FirebaseCrashlyticsTools.setCrashlyticsUserInfo()
  }

  setIsLoggingOut(): void {
    this.isLoggingOut = true
  }

  /**
   * Clears the signed-in user's data, but doesn't close connections or open the sign-in page. Use `signOut` for that.
   */
  clearToken(): void {
    sessionLifecycle.unregisterPushToken(this.token ?? '')
    this.token = undefined
    locator.find(StorageService).clearUserData()
    FirebaseCrashlyticsTools.clearFirebaseCrashlytics()
    sessionLifecycle.removeControllers()
  }

  /** Headers of all requests. Public for requests that can't be sent with this class. */
  requestHeaders(): Record<string, string> {
    return {
      Authorization: this.token ?? '',
      'X-User-Language': ApiProvider.getLanguageCode(),
      'User-Agent': this.getUserAgent(),
      'X-App-Version': packageInfo.version,
      // Headers only allow these characters, and a device name may contain others.
      'X-App-Model': DeviceUtil.getDeviceModel().replace(/[^ -~]/g, ''),
      'X-App-Timezone': this.getTimezone(),
      'X-App': 'rilk',
    }
  }

  /** Chromium sends its own user agent instead. */
  getUserAgent(): string {
    const { applicationId, buildNumber } = packageInfo
    if (applicationId === import.meta.env.VITE_APPLICATION_ID_MAIN)
      return `Zorvi/Android Build/${buildNumber}`
    if (applicationId === import.meta.env.VITE_APPLICATION_ID_USA)
      return `Zorvi_usa/Android Build/${buildNumber}`
    return 'Zorvi/Android'
  }

  getTimezone(): string {
    // Phones take 100 ms to create the first `DateTimeFormat`, and this runs at startup.
    const zone = globalThis.Temporal?.Now.timeZoneId() ?? Intl.DateTimeFormat().resolvedOptions().timeZone
    return zone || 'UTC'
  }

  /** Sends a request. For declared endpoints, use `ask` instead. */
  async request(
    method: string,
    path: string,
    body?: object,
    { query, timeout = 30_000, isRepeatable = false, idempotencyKey }: ApiOptions = {},
  ): Promise<ApiResponse> {
    const { token } = this
    const url = new URL(this.baseUrl + path)
    for (const [key, value] of Object.entries(query ?? {})) url.searchParams.set(key, String(value))
    const fingerprint = JSON.stringify([method, url, body, token])
    const requestKey = idempotencyKey ?? this.idempotencyKeys.keyFor(fingerprint)
    const needsIdempotencyKey = method !== 'GET' && !isRepeatable
    try {
      const response = await fetch(url, {
        method,
        headers: {
          ...(body && { 'Content-Type': 'application/json; charset=utf-8' }),
          // CORS: a back end on another origin may only allow the headers that it knows.
          ...(needsIdempotencyKey && url.origin === location.origin && { 'X-Request-Id': requestKey }),
          ...this.requestHeaders(),
        },
        body: body && JSON.stringify(body),
        signal: AbortSignal.timeout(timeout),
      })
      const { status, statusText, headers, ok } = response
      const text = await response.text()
      // Checks the body instead of the content type, because some servers send empty responses as text/html.
      const isWebPage = /^\s*<(!doctype|html)/i.test(text)
      if (ok && isWebPage) throw new Error('Got a web page instead of a response')
      const apiResponse = { status, statusText, headers, ...parseBody(text) }
      this.idempotencyKeys.recordOutcome(fingerprint, requestKey, !isRetryable(apiResponse))
      if (import.meta.env.MODE === 'development') {
        console.debug(`${method} ${url.pathname} ${status}`, maskSecrets({ body, reply: apiResponse.body }))
      }
      const isPasswordSignIn = passwordSignInPaths.some((path) => url.pathname.includes(path))
      if (status === 401 && !isPasswordSignIn) this.handleUnauthorized(token)
      return apiResponse
    } catch (error) {
      this.idempotencyKeys.recordOutcome(fingerprint, requestKey, false)
      return { statusText: String(error), headers: new Headers(), text: '' }
    }
  }

  /** Signs the user out after a 401. Ignores late responses to the previous user's requests. */
  private handleUnauthorized(token: string | undefined): void {
    if (this.isLoggingOut || token !== this.token) return
    const { access_token: storedToken } = locator.find(StorageService).getLoginData()
    // The user has signed in again in another tab. This one is about to reload, and must not delete the new login.
    if (storedToken && token !== `Bearer ${storedToken}`) return
    this.isLoggingOut = true
    if (!token) return
    const { isAccountDeletionPending: deleteAccount } = locator.find(StorageService)
    const userId = currentUserId()
    try {
      sessionLifecycle.openSignInPage({ hasExpired: !deleteAccount })
      this.clearToken()
      const cleanup = sessionLifecycle.cleanUpSession({ deleteAccount })
      if (deleteAccount) void cleanup.then(() => sessionLifecycle.deleteLocalUserDataAndReload(userId))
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
