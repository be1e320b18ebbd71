import { ask } from '../../core/api/ask'
import { inAppLogUtil } from '../../core/inAppLogUtil'
import { getImToken } from '../../model/person/ownCalls'
import { type ImClient, ImError, ImErrorCode } from '../../platform/im/ImClient'

export interface ImCredentials {
  userId: string
  token: string
}

const shortestPause = 1_000
const longestPause = 60_000

const inTheWay: number[] = [ImErrorCode.alreadyLoggedIn, ImErrorCode.anotherUserLoggedIn]
const badToken: number[] = [ImErrorCode.tokenExpired, ImErrorCode.wrongToken]

/** Gets the user into the messaging service, with credentials from the back end. */
export class ImLogin {
  private isRunning = false
  private pause = shortestPause
  private endPause = () => {}
  private isOver = false

  constructor(
    private readonly client: ImClient,
    private readonly onCredentials: (credentials: ImCredentials) => void,
  ) {}

  /** Tries again, each time after a longer pause, until the client has taken a login or refused it for good. */
  async sign(): Promise<void> {
    this.hurry()
    if (this.isRunning) return
    this.isRunning = true
    while (!this.isOver && !this.client.isConnected && !(await this.attempt())) {
      const { pause } = this
      this.pause = Math.min(pause * 2, longestPause)
      await new Promise<void>((resolve) => {
        this.endPause = resolve
        setTimeout(resolve, pause)
      })
    }
    this.isRunning = false
  }

  /** Ends the pause, if there is one: what was in the way may be gone. */
  hurry(): void {
    this.pause = shortestPause
    this.endPause()
  }

  /** The token has ended or will soon, and the connection with it. */
  async renewToken(): Promise<void> {
    if (!this.client.isConnected) return this.sign()
    const credentials = await this.getAgoraInfo()
    if (!credentials || this.isOver) return
    this.onCredentials(credentials)
    try {
      await this.client.renewToken(credentials.token)
    } catch (error) {
      inAppLogUtil.logError(`agora: Failed to renew the token: ${error}`)
    }
  }

  /** The user has signed out. */
  stop(): void {
    this.isOver = true
  }

  /** False when another attempt makes sense. */
  private async attempt(): Promise<boolean> {
    const credentials = await this.getAgoraInfo()
    if (this.isOver) return true
    if (!credentials) return false
    this.onCredentials(credentials)
    try {
      await this.client.login(credentials.userId, credentials.token)
      inAppLogUtil.logInfo(`agora: login succeed, userId: ${credentials.userId}`)
      return true
    } catch (error) {
      inAppLogUtil.logError(`agora: login failed: ${error}`)
      if (!(error instanceof ImError)) return false
      if (inTheWay.includes(error.code)) await this.client.logout()
      // When the service is out of reach, the client goes on by itself.
      return ![...inTheWay, ...badToken].includes(error.code)
    }
  }

  private async getAgoraInfo(): Promise<ImCredentials | undefined> {
    const { answer, status } = await ask(getImToken, {})
    const { agora_user_id: userId, token } = answer ?? {}
    if (userId && token) return { userId, token }
    inAppLogUtil.logError(`agora: The back end gives no login: ${status}`)
    return undefined
  }
}
