import { makeObservable, observable, runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ApiProvider } from '../../core/ApiProvider'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
import { StorageService } from '../../core/StorageService'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { registerAccount } from '../../model/person/signInCalls'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { ResendCountdown } from '../credentials/ResendCountdown'
import { requestVerificationCode } from '../credentials/requestVerificationCode'
import { RegisterInputLogic } from './RegisterInputLogic'

/** Makes an account out of an address, a password and the code that was mailed. */
export class RegisterLogic {
  readonly input = new RegisterInputLogic()
  readonly countdown = new ResendCountdown()

  private readonly api = locator.find(ApiProvider)
  private readonly storage = locator.find(StorageService)
  private readonly analytics = locator.find(AnalyticsManager)

  /** `codeSentTo`: the address that has a code already. */
  constructor(public codeSentToEmail = '') {
    makeObservable(this, { codeSentToEmail: observable })
    this.input.setEmail(codeSentToEmail)
  }

  async sendCode(): Promise<void> {
    if (!this.input.canSendCode || this.countdown.isRunning) return
    const { email } = this.input
    const sending = requestVerificationCode(email, 'registration')
    this.analytics.eventTo(['singular'], AnalyticEvent.registerSend)
    if (!(await sending)) return
    this.countdown.start()
    runInAction(() => {
      this.codeSentToEmail = email
    })
  }

  async register(): Promise<void> {
    const { email, password, code, canRegister } = this.input
    if (!canRegister) return

    this.analytics.eventTo(['singular'], AnalyticEvent.registerAgreeToLogin)
    const { token } = this.api
    const question = { username: '', password, email, verification_code: code, group_share_code: '' }
    const reply = await LoadingUtil.showWhile(ask(registerAccount, question))
    // The user has gone back meanwhile, and signed in with another account.
    if (this.api.token !== token) return
    if (!reply.data || !isSuccessful(reply, 201)) return showFailToast(errorMessageFor(reply))

    const { id, access_token, default_page } = reply.data
    this.storage.setLoginData(reply.text)
    if (id) this.analytics.setUserId(id)
    this.analytics.event(AnalyticEvent.mailAccountRegistration)
    this.storage.removeAppKey()
    this.storage.removeAgoraInfo()
    this.api.setToken(access_token ?? '')
    if (default_page) this.storage.setDefaultUi(default_page)
    await session.openHomePage()
  }
}
