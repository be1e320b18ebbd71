/*
 * Holds the fields of the registration form as MobX state, and derives from them which errors show
 * and which actions are allowed. The setters are the way in; the getters follow from the fields,
 * so nothing has to be kept in step by hand.
 */
import { makeAutoObservable } from 'mobx'
import { isValidEmail } from '../credentials/isValidEmail'
import { isWeakPassword } from '../credentials/isWeakPassword'

/** The input of the registration form. Sent exactly as typed, without trimming. */
export class RegisterInputLogic {
  email = ''
  password = ''
  code = ''
  isPasswordHidden = true

  constructor() {
    makeAutoObservable(this)
  }

  get canSendCode(): boolean {
    return isValidEmail(this.email)
  }

  /** An empty field shows no error yet. */
  get isValidEmailUiShow(): boolean {
    return this.email === '' || isValidEmail(this.email)
  }

  /**
   * An empty password isn't reported as weak, which is why `canRegister` tests for an empty one
   * separately.
   */
  get isWeakPassword(): boolean {
    return this.password !== '' && isWeakPassword(this.password)
  }

  get canRegister(): boolean {
    // Trimming serves the check only: the code ' 123' passes and keeps its space, while ' ' fails.
    // A password of six spaces fails too.
    return this.canSendCode && this.password.trim() !== '' && !this.isWeakPassword && this.code.trim() !== ''
  }

  setEmail(email: string): void {
    this.email = email
  }

  setPassword(password: string): void {
    this.password = password
  }

  setCode(code: string): void {
    this.code = code
  }

  togglePasswordVisibility(): void {
    this.isPasswordHidden = !this.isPasswordHidden
  }
}
