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
import { sessionLifecycle } from '../core/SessionLifecycle'
import { StorageService } from '../core/StorageService'
import { errorMessageFor, findFirstText } from '../l10n/errorMessageFor'
import { S } from '../l10n/S'
import { createGameCharacterIfMissing } from '../model/person/ownEndpoints'
import { signInByEmail, signInByGoogle } from '../model/person/signInEndpoints'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { createGoogleSignIn } from '../platform/googleSignIn/createGoogleSignIn'
import { GoogleSignInUnavailableError } from '../platform/googleSignIn/GoogleSignIn'
import { withTimeout } from '../platform/withTimeout'
import { EmailInputLogic } from './signIn/EmailInputLogic'

const googleSignInTimeout = 10_000

/** Signs the user in by email and password, or with a Google account. */
export class LoginLogic {
  /** The list of sign-in options, or the email form. */
  form: 'providers' | 'email' = 'providers'
  readonly emailInput = new EmailInputLogic()

  private isClosed = false
  /** Changes whenever the user goes to another form, which cancels a pending email sign-in. */
  private formChangeCount = 0

  private readonly api = locator.find(ApiProvider)
  private readonly storage = locator.find(StorageService)
  private readonly analytics = locator.find(AnalyticsManager)

  constructor(private readonly google = createGoogleSignIn()) {
    makeAutoObservable<this, 'api' | 'storage' | 'analytics' | 'google' | 'isClosed' | 'isObsolete'>(this, {
      emailInput: false,
      api: false,
      storage: false,
      analytics: false,
      google: false,
      isClosed: false,
      isObsolete: false,
    })
  }

  onInit(): void {
    // During development, Fast Refresh closes and reopens the page with the same object.
    this.isClosed = false
    if (!this.storage.getLanguage()) this.storage.setLanguage(S.language)
  }

  onClose(): void {
    this.isClosed = true
  }

  /** False if there is no Google account chooser that works on this device. */
  get hasGoogle(): boolean {
    return this.google !== undefined
  }

  /** Also cancels a pending email sign-in, so that the user can try again right away. */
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
    const hasStarted = await ThrottleUtils.throttleAsync(async () => {
      if (!this.google) return
      sessionLifecycle.preloadHomePage()
      const signedIn = this.loginWithGoogle(this.google.chooseAccount())
      // Hides the loading overlay after a while, because the chooser may never respond.
      void LoadingUtil.showWhile(withTimeout(googleSignInTimeout, signedIn))
      await signedIn
    }, 'googleLogin')
    if (!hasStarted) this.google?.focusAccountChooser()
  }

  private async loginWithEmail(): Promise<void> {
    const { email, password } = this.emailInput
    const { token } = this.api
    const { formChangeCount } = this
    const response = await LoadingUtil.showWhile(
      ask(signInByEmail, { email, password, group_share_code: '' }),
    )
    const hasGoneBack = formChangeCount !== this.formChangeCount
    const hasSignedInMeanwhile = this.api.token !== token
    if (hasGoneBack || hasSignedInMeanwhile) return
    if (!response.data || !isSuccessful(response)) {
      return showFailToast(
        findFirstText(response.body, 'message', 'detail') ?? S.current.networkConnectionLost,
      )
    }
    this.saveLogin(response.text, response.data, AnalyticEvent.mailAccountLogin)
    this.clearMessagingCredentials()
    this.api.setToken(response.data.access_token ?? '')
    this.applyLoginDefaults(response.data)
    this.storage.isFirstLogin = false
    await sessionLifecycle.openHomePage()
  }

  private async loginWithGoogle(accountChoice: Promise<string | undefined>): Promise<void> {
    try {
      const token = await accountChoice
      if (!token || this.isObsolete) return
      const response = await ask(signInByGoogle, { token })
      if (this.isObsolete) return
      const login = response.data
      if (!login?.access_token) {
        const errorMessage = response.text ? errorMessageFor(response) : 'Request timeout or other exceptions'
        return showFailToast(errorMessage)
      }
      this.storage.setIdToken(token)
      this.clearMessagingCredentials()

      const { googleAccountRegistration, googleAccountLogin } = AnalyticEvent
      this.saveLogin(response.text, login, login.new_account ? googleAccountRegistration : googleAccountLogin)
      this.api.setToken(login.access_token)
      this.applyLoginDefaults(login)
      await sessionLifecycle.openHomePage()
    } catch (error) {
      console.debug('Google sign-in failed:', error)
      showFailToast(
        error instanceof GoogleSignInUnavailableError
          ? 'Google Play services are unavailable, please check your device or use another login method'
          : 'Login failed, exception',
      )
    }
  }

  /** True if the chosen Google account must be ignored: the user has signed in another way or left the page. */
  private get isObsolete(): boolean {
    return this.api.token !== undefined || this.isClosed
  }

  private saveLogin(json: string, login: LoginModel, event: AnalyticEvent): void {
    this.storage.setLoginData(json)
    if (login.user_id) this.analytics.setUserId(login.user_id)
    this.analytics.event(event)
  }

  /** The credentials may belong to the previous user. The home page fetches new ones. */
  private clearMessagingCredentials(): void {
    this.storage.removeAppKey()
    this.storage.removeAgoraInfo()
  }

  private applyLoginDefaults(login: LoginModel): void {
    void this.initializeUserGameImage()
    if (this.storage.isFirstLogin && login.default_page) this.storage.setDefaultUi(login.default_page)
  }

  private async initializeUserGameImage(): Promise<void> {
    const { data } = await ask(createGameCharacterIfMissing, {})
    if (!data) await ask(createGameCharacterIfMissing, {})
  }
}
