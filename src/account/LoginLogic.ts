import { makeAutoObservable } from 'mobx'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ApiProvider } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isSuccessful } from '../core/api/isSuccessful'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { ThrottleUtils } from '../core/feedback/ThrottleUtils'
import { showFailToast } from '../core/feedback/toastUtil'
import type { LoginModel } from '../core/records/LoginModel'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { StorageService } from '../core/StorageService'
import { errorMessageFor, firstTextField } from '../l10n/errorMessageFor'
import { S } from '../l10n/S'
import { initializeUserGameProfile } from '../model/person/ownCalls'
import { signInByEmail, signInByGoogle } from '../model/person/signInCalls'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { createGoogleSignIn } from '../platform/googleSignIn/createGoogleSignIn'
import { GoogleSignInError } from '../platform/googleSignIn/GoogleSignIn'
import { withTimeout } from '../platform/withTimeout'
import { EmailInputLogic } from './signIn/EmailInputLogic'

const googleSignInTimeout = 10_000

/** Gets somebody in, by e-mail and password or by a Google account. */
export class LoginLogic {
  /** The choice between the ways to sign in, or the form of one of them. */
  form: 'providers' | 'email' = 'providers'
  readonly emailInput = new EmailInputLogic()

  private isClosed = false
  /** Counts how often another form was shown. */
  private formChangeCount = 0

  private readonly api = locator.find(ApiProvider)
  private readonly storage = locator.find(StorageService)
  private readonly analytics = locator.find(AnalyticsManager)

  constructor(private readonly google = createGoogleSignIn()) {
    makeAutoObservable<this, 'api' | 'storage' | 'analytics' | 'google' | 'isClosed' | 'isTooLate'>(this, {
      emailInput: false,
      api: false,
      storage: false,
      analytics: false,
      google: false,
      isClosed: false,
      isTooLate: false,
    })
  }

  onInit(): void {
    // In development React closes and opens everything once.
    this.isClosed = false
    if (!this.storage.getLanguage()) this.storage.setLanguage(S.language)
  }

  onClose(): void {
    this.isClosed = true
  }

  /** Some builds have nobody who could ask Google. */
  get hasGoogle(): boolean {
    return this.google !== undefined
  }

  /** Whoever goes back from one doesn't wait for what was asked there, and may ask anew. */
  showForm(form: LoginLogic['form']): void {
    this.form = form
    this.formChangeCount++
    ThrottleUtils.reset('accountLogin')
    LoadingUtil.dismiss()
  }

  async login(): Promise<void> {
    await ThrottleUtils.throttleAsync(() => this.loginWithEmail(), 'accountLogin')
  }

  async onGoogleLogin(): Promise<void> {
    const hasBegun = await ThrottleUtils.throttleAsync(async () => {
      if (!this.google) return
      session.preloadHomePage()
      const signedIn = this.loginWithGoogle(this.google.chooseAccount())
      // Google may never answer.
      void LoadingUtil.showWhile(withTimeout(googleSignInTimeout, signedIn))
      await signedIn
    }, 'googleLogin')
    if (!hasBegun) this.google?.focusAccountChooser()
  }

  private async loginWithEmail(): Promise<void> {
    const { email, password } = this.emailInput
    const { token } = this.api
    const { formChangeCount } = this
    const reply = await LoadingUtil.showWhile(ask(signInByEmail, { email, password, group_share_code: '' }))
    // The user has gone back meanwhile, or signed in otherwise.
    if (formChangeCount !== this.formChangeCount || this.api.token !== token) return
    if (!reply.data || !isSuccessful(reply)) {
      return showFailToast(firstTextField(reply.body, 'message', 'detail') ?? S.current.networkConnectionLost)
    }
    this.saveLogin(reply.text, reply.data, AnalyticEvent.mailAccountLogin)
    this.clearMessagingCredentials()
    this.api.setToken(reply.data.access_token ?? '')
    this.applyLoginDefaults(reply.data)
    this.storage.isFirstLogin = false
    await session.openHomePage()
  }

  private async loginWithGoogle(choice: Promise<string | undefined>): Promise<void> {
    try {
      const token = await choice
      if (!token || this.isTooLate) return
      const reply = await ask(signInByGoogle, { token })
      if (this.isTooLate) return
      const login = reply.data
      if (!login?.access_token) {
        const words = reply.text ? errorMessageFor(reply) : 'Request timeout or other exceptions'
        return showFailToast(words)
      }
      this.storage.setIdToken(token)
      this.clearMessagingCredentials()

      const { googleAccountRegistration, googleAccountLogin } = AnalyticEvent
      this.saveLogin(reply.text, login, login.new_account ? googleAccountRegistration : googleAccountLogin)
      this.api.setToken(login.access_token)
      this.applyLoginDefaults(login)
      await session.openHomePage()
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

  private saveLogin(json: string, login: LoginModel, event: AnalyticEvent): void {
    this.storage.setLoginData(json)
    if (login.user_id) this.analytics.setUserId(login.user_id)
    this.analytics.event(event)
  }

  /** The main page fetches the credentials of whoever is signed in then. */
  private clearMessagingCredentials(): void {
    this.storage.removeAppKey()
    this.storage.removeAgoraInfo()
  }

  private applyLoginDefaults(login: LoginModel): void {
    void this.initializeUserGameImage()
    if (this.storage.isFirstLogin && login.default_page) this.storage.setDefaultUi(login.default_page)
  }

  private async initializeUserGameImage(): Promise<void> {
    const { data } = await ask(initializeUserGameProfile, {})
    if (!data) await ask(initializeUserGameProfile, {})
  }
}
