import { makeAutoObservable } from 'mobx'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ApiProvider, type ApiReply } from '../core/ApiProvider'
import { eventBus } from '../core/EventBus'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { ThrottleUtils } from '../core/feedback/ThrottleUtils'
import { showFailToast } from '../core/feedback/toastUtil'
import { LoginModel } from '../core/records/LoginModel'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { StorageService } from '../core/StorageService'
import { failureText, wordsIn } from '../l10n/failureText'
import { S } from '../l10n/S'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { createGoogleSignIn } from '../platform/googleSignIn/createGoogleSignIn'
import { GoogleSignInError } from '../platform/googleSignIn/GoogleSignIn'
import { EmailInputLogic } from './signIn/EmailInputLogic'
import { openNoGoogleDialog } from './signIn/openNoGoogleDialog'

/** Gets somebody in, by e-mail and password or by a Google account. */
export class LoginLogic {
  /** The choice between the ways to sign in, or the form of one of them. */
  form: 'providers' | 'email' = 'providers'
  readonly emailInput = new EmailInputLogic()

  /** A tapped notification waits for somebody to sign in. */
  private isNotificationWaiting = false
  private stopListening?: () => void
  private isClosed = false

  private readonly api = locator.find(ApiProvider)
  private readonly storage = locator.find(StorageService)
  private readonly analytics = locator.find(AnalyticsManager)

  constructor(private readonly google = createGoogleSignIn()) {
    makeAutoObservable<
      this,
      'api' | 'storage' | 'analytics' | 'google' | 'stopListening' | 'isClosed' | 'isTooLate'
    >(this, {
      emailInput: false,
      api: false,
      storage: false,
      analytics: false,
      google: false,
      stopListening: false,
      isClosed: false,
      isTooLate: false,
    })
  }

  onInit(): void {
    this.stopListening = eventBus.onText((text) => {
      if (text === 'TemplateNotificationHandler-to-login') this.isNotificationWaiting = true
    })
    if (!this.storage.getLanguage()) this.storage.setLanguage(S.language)
  }

  onClose(): void {
    this.isClosed = true
    this.stopListening?.()
  }

  show(form: LoginLogic['form']): void {
    this.form = form
  }

  async login(): Promise<void> {
    await ThrottleUtils.throttleAsync(() => this.loginWithEmail(), 'accountLogin')
  }

  async onGoogleLogin(): Promise<void> {
    await ThrottleUtils.throttleAsync(async () => {
      if (!this.google) return openNoGoogleDialog()
      LoadingUtil.show()
      const patience = setTimeout(() => LoadingUtil.dismiss(), 10_000)
      await this.loginWithGoogle(this.google.chooseAccount())
      clearTimeout(patience)
      LoadingUtil.dismiss()
    }, 'googleLogin')
  }

  private async loginWithEmail(): Promise<void> {
    LoadingUtil.show()
    const { email, password } = this.emailInput
    const reply = await this.api.post('/api/auth/token_by_email', { email, password, group_share_code: '' })
    LoadingUtil.dismiss()

    const login = loginIn(reply)
    if (!login) {
      return showFailToast(wordsIn(reply.body, 'message', 'detail') ?? S.current.networkConnectionLost)
    }
    this.remember(reply, login, AnalyticEvent.mailAccountLogin)
    this.forgetMessagingUser()
    this.api.setToken(login.access_token ?? '')
    this.prepareHome(login)
    this.storage.isFirstLogin = false
    await session.openHome()
  }

  private async loginWithGoogle(choice: Promise<string | undefined>): Promise<void> {
    try {
      const token = await choice
      if (!token || this.isTooLate) return
      const reply = await this.api.post('/api/auth/google/login', { token })
      if (this.isTooLate) return
      const login = loginIn(reply)
      if (!login?.access_token) {
        const words = reply.text ? failureText(reply) : 'Request timeout or other exceptions'
        return showFailToast(words)
      }
      this.storage.setIdToken(token)
      this.forgetMessagingUser()

      const { googleAccountRegistration, googleAccountLogin } = AnalyticEvent
      this.remember(reply, login, login.new_account ? googleAccountRegistration : googleAccountLogin)
      this.api.setToken(login.access_token)
      this.prepareHome(login)
      await session.openHome()
    } catch (error) {
      console.debug('Google sign-in failed:', error)
      showFailToast(
        error instanceof GoogleSignInError
          ? 'Google Play services are unavailable, please check your device or use another login method'
          : 'Login failed, exception',
      )
    }
  }

  /** An account may be chosen long after the window was opened, and somebody has signed in otherwise. */
  private get isTooLate(): boolean {
    return this.api.token !== undefined || this.isClosed
  }

  private remember(reply: ApiReply, login: LoginModel, event: AnalyticEvent): void {
    this.storage.setLoginData(reply.text)
    if (login.user_id) this.analytics.setUserId(login.user_id)
    this.analytics.event(event)
  }

  /** The main page fetches the credentials of whoever is signed in then. */
  private forgetMessagingUser(): void {
    this.storage.removeAppKey()
    this.storage.removeAgoraInfo()
  }

  private prepareHome(login: LoginModel): void {
    void this.initializeUserGameImage()
    this.fireLoginNotification()
    if (this.storage.isFirstLogin && login.default_page) this.storage.setDefaultUi(login.default_page)
  }

  private async initializeUserGameImage(): Promise<void> {
    const ask = () => this.api.post('/api/group_chat/initialize_user_game_profile')
    if ((await ask()).status !== 200) await ask()
  }

  private fireLoginNotification(): void {
    if (this.isNotificationWaiting) eventBus.fire('LoginNotificationHandler-to-push')
  }
}

/** Undefined when the reply lets nobody in, or can't be read. */
function loginIn({ status, body }: ApiReply): LoginModel | undefined {
  try {
    return status === 200 ? LoginModel.fromJson(body) : undefined
  } catch {
    return undefined
  }
}
