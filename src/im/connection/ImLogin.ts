import { ask } from '../../core/api/ask'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { getImToken } from '../../model/person/ownEndpoints'
import { type ImClient, ImError, ImErrorCode } from '../../platform/im/ImClient'

export interface ImCredentials {
  userId: string
  token: string
}

export const minRetryDelay = 1_000
export const maxRetryDelay = 60_000

const existingLoginCodes: number[] = [ImErrorCode.alreadyLoggedIn, ImErrorCode.anotherUserLoggedIn]
const invalidTokenCodes: number[] = [ImErrorCode.tokenExpired, ImErrorCode.wrongToken]

/** Logs the user in to the messaging service, with credentials from the back end. */
export class ImLogin {
  private isRunning = false
  private retryDelay = minRetryDelay
  private skipRetryDelay = () => {}
  private isStopped = false

  constructor(
    private readonly client: ImClient,
    private readonly onCredentials: (credentials: ImCredentials) => void,
  ) {}

  /** Retries with exponential backoff until the client has accepted the login or rejected it for good. */
  async loginWithRetry(): Promise<void> {
    this.retryNow()
    if (this.isRunning) return
    this.isRunning = true
    while (!this.isStopped && !this.client.isConnected) {
      const isDone = await this.tryLogin()
      if (isDone) break
      const { retryDelay } = this
      this.retryDelay = Math.min(retryDelay * 2, maxRetryDelay)
      await new Promise<void>((resolve) => {
        this.skipRetryDelay = resolve
        setTimeout(resolve, retryDelay)
      })
    }
    this.isRunning = false
  }

  /** Skips the current delay and resets the backoff. For example, the network may be back. */
  retryNow(): void {
    this.retryDelay = minRetryDelay
    this.skipRetryDelay()
  }

  /** Call this when the token has expired or is about to, which closes the connection. */
  async renewToken(): Promise<void> {
    if (!this.client.isConnected) return this.loginWithRetry()
    const credentials = await this.getAgoraInfo()
    if (!credentials || this.isStopped) return
    this.onCredentials(credentials)
    try {
      await this.client.renewToken(credentials.token)
    } catch (error) {
      inAppLogUtil.logError(`agora: Failed to renew the token: ${error}`)
    }
  }

  /** Call this on sign-out. */
  stop(): void {
    this.isStopped = true
  }

  /** Logs in once. Resolves to false if a retry makes sense. */
  private async tryLogin(): Promise<boolean> {
    const credentials = await this.getAgoraInfo()
    if (this.isStopped) return true
    if (!credentials) return false
    this.onCredentials(credentials)
    try {
      await this.client.login(credentials.userId, credentials.token)
      inAppLogUtil.logInfo(`agora: login succeed, userId: ${credentials.userId}`)
      return true
    } catch (error) {
      inAppLogUtil.logError(`agora: login failed: ${error}`)
      if (!(error instanceof ImError)) return false
      if (existingLoginCodes.includes(error.code)) await this.client.logout()
      // If the service can't be reached, the client itself retries.
      const needsNewLogin = [...existingLoginCodes, ...invalidTokenCodes].includes(error.code)
      return !needsNewLogin
    }
  }

  private async getAgoraInfo(): Promise<ImCredentials | undefined> {
    const { data, status } = await ask(getImToken, {})
    const { agora_user_id: userId, token } = data ?? {}
    if (userId && token) return { userId, token }
    inAppLogUtil.logError(`agora: No credentials from the back end: ${status}`)
    return undefined
  }
}
