import { type BotProtection, createFakeBotProtection } from '../platform/botProtection/BotProtection'

/** Gets the reCAPTCHA token for requesting a verification code. */
export class RecaptchaService {
  private client: BotProtection | undefined

  constructor(
    private readonly siteKey: string,
    private readonly fetchClient = createFakeBotProtection,
  ) {}

  onInit(): void {
    void this.initClient()
  }

  async initClient(): Promise<this> {
    try {
      this.client = await this.fetchClient(this.siteKey)
    } catch (error) {
      console.debug(`reCAPTCHA initialization failed: ${error}`)
    }
    return this
  }

  /** Gets a token. Resolves to "" if that fails, and the code is then requested without one. */
  async executeInvisibleVerification(): Promise<string> {
    if (!this.client) return ''
    try {
      return await this.client.execute('sms')
    } catch (error) {
      console.debug(`reCAPTCHA verification failed: ${error}`)
      return ''
    }
  }
}
