/*
 * Drives registration in two steps: `sendCode` has a code emailed and starts the countdown, then
 * `register` sends the whole form. Both read the fields from `input` and do nothing while it is
 * incomplete. On success, `register` stores the login data, sets the token and opens the home
 * page. On failure it shows a toast and leaves the session untouched.
 */
import { makeObservable, observable, runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ApiProvider } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import { StorageService } from '../../core/StorageService'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { registerAccount } from '../../model/person/signInEndpoints'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { ResendCountdown } from '../credentials/ResendCountdown'
import { sendCodeAndShowToast } from '../credentials/sendCodeAndShowToast'
import { RegisterInputLogic } from './RegisterInputLogic'

/**
 * The only status that counts as a new account: even a 200 with a token is handled as a failure.
 */
const createdStatus = 201

/** Creates an account from an email address, a password and the emailed verification code. */
export class RegisterLogic {
  readonly input = new RegisterInputLogic()
  readonly countdown = new ResendCountdown()

  private readonly api = locator.find(ApiProvider)
  private readonly storage = locator.find(StorageService)
  private readonly analytics = locator.find(AnalyticsManager)

  /** `codeSentToEmail` is empty until a code has been sent. */
  constructor(public codeSentToEmail = '') {
    // Only this field is made observable here; `input` sets up its own observable state.
    makeObservable(this, { codeSentToEmail: observable })
    this.input.setEmail(codeSentToEmail)
  }

  async sendCode(): Promise<void> {
    // A running countdown blocks another request, so repeated taps don't send several codes.
    if (!this.input.canSendCode || this.countdown.isRunning) return
    // Copied before the wait, because the user can edit the field meanwhile. `codeSentToEmail`
    // must name the address that the code went to.
    const { email } = this.input
    const codeRequest = sendCodeAndShowToast(email, 'registration')
    // Tracked as soon as the request is under way, whether or not it succeeds.
    this.analytics.eventTo(['singular'], AnalyticEvent.registerSend)
    if (!(await codeRequest)) return
    this.countdown.start()
    // Code after an `await` no longer belongs to a MobX action, so the change gets its own.
    runInAction(() => {
      this.codeSentToEmail = email
    })
  }

  async register(): Promise<void> {
    const { email, password, code, canRegister } = this.input
    if (!canRegister) return

    this.analytics.eventTo(['singular'], AnalyticEvent.registerAgreeToLogin)
    // Remembered to notice a sign-in that finishes while this request is running. If the token
    // differs afterwards, the response is dropped, so that it can't overwrite the newer session.
    const { token } = this.api
    const request = { username: '', password, email, verification_code: code, group_share_code: '' }
    const response = await LoadingUtil.showWhile(ask(registerAccount, request))
    const hasSignedInMeanwhile = this.api.token !== token
    if (hasSignedInMeanwhile) return
    if (!response.data || !isSuccessful(response, createdStatus))
      return showFailToast(errorMessageFor(response))

    const { id, access_token, default_page } = response.data
    // Stores the response text as received, not the parsed fields.
    this.storage.setLoginData(response.text)
    if (id) this.analytics.setUserId(id)
    this.analytics.event(AnalyticEvent.mailAccountRegistration)
    this.storage.removeAppKey()
    this.storage.removeAgoraInfo()
    this.api.setToken(access_token ?? '')
    // Without a value from the server, the stored start page stays as it is.
    if (default_page) this.storage.setDefaultUi(default_page)
    // Comes last, so the home page opens with the token and the login data in place.
    await sessionLifecycle.openHomePage()
  }
}
