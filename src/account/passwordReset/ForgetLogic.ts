import { makeAutoObservable } from 'mobx'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { showFailToast } from '../../core/feedback/toastUtil'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { S } from '../../l10n/S'
import { updatePassword } from '../../model/person/signInEndpoints'
import { isValidEmail } from '../credentials/isValidEmail'
import { isWeakPassword } from '../credentials/isWeakPassword'
import { ResendCountdown } from '../credentials/ResendCountdown'
import { sendCodeAndShowToast } from '../credentials/sendCodeAndShowToast'

/**
 * Resets a password in two steps: first the email address, then the emailed code with the new password, typed twice.
 */
export class ForgetLogic {
  stage: 'email' | 'code' = 'email'
  email = ''
  code = ''
  password = ''
  confirmation = ''
  isPasswordHidden = true
  isConfirmationHidden = true
  /** The new password is being sent to the back end. */
  isUpdating = false
  readonly countdown = new ResendCountdown()

  /** `codeSentTo` is the email address that a code has already been sent to. */
  constructor(codeSentTo = '') {
    makeAutoObservable(this, { countdown: false })
    if (!codeSentTo) return
    this.email = codeSentTo
    this.stage = 'code'
  }

  get isValidEmail(): boolean {
    return isValidEmail(this.email)
  }

  get isWeakPassword(): boolean {
    return this.password !== '' && isWeakPassword(this.password)
  }

  get isConfirmWeakPassword(): boolean {
    return this.confirmation !== '' && isWeakPassword(this.confirmation)
  }

  /** Doesn't compare the two passwords. `updatePassword` does, and shows an error if they differ. */
  get canResetPassword(): boolean {
    const isFilled = [this.code, this.password, this.confirmation].every((text) => text.trim() !== '')
    return isFilled && !this.isWeakPassword && !this.isConfirmWeakPassword
  }

  updateFields(fields: Partial<Pick<ForgetLogic, 'email' | 'code' | 'password' | 'confirmation'>>): void {
    Object.assign(this, fields)
  }

  togglePasswordVisibility(): void {
    this.isPasswordHidden = !this.isPasswordHidden
  }

  toggleConfirmationVisibility(): void {
    this.isConfirmationHidden = !this.isConfirmationHidden
  }

  async sendCode(): Promise<void> {
    if (!this.isValidEmail || this.countdown.isRunning) return
    if (await sendCodeAndShowToast(this.email, 'reset')) this.showCodeStage()
  }

  backToEmail(): void {
    this.stage = 'email'
    this.updateFields({ code: '', password: '', confirmation: '' })
    this.isPasswordHidden = true
    this.isConfirmationHidden = true
    this.countdown.stop()
  }

  /** Returns whether the password has been changed. */
  async updatePassword(): Promise<boolean> {
    if (!this.canResetPassword || this.isUpdating) return false
    if (this.password !== this.confirmation) {
      showFailToast(S.current.twoPasswordsAreInconsistent)
      return false
    }
    this.setUpdating(true)
    const response = await ask(updatePassword, {
      new_password: this.password,
      email: this.email,
      verification_code: this.code,
    })
    this.setUpdating(false)
    if (!isSuccessful(response)) showFailToast(errorMessageFor(response))
    return isSuccessful(response)
  }

  private setUpdating(isUpdating: boolean): void {
    this.isUpdating = isUpdating
  }

  private showCodeStage(): void {
    this.stage = 'code'
    this.countdown.start()
  }
}
