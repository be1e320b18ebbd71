import { makeAutoObservable } from 'mobx'
import { isValidEmail } from '../credentials/isValidEmail'

/** What stands in the e-mail form. It is sent as typed, blanks included. */
export class EmailInputLogic {
  email = ''
  password = ''
  isPasswordHidden = true

  constructor() {
    makeAutoObservable(this)
  }

  /** An empty field is no mistake yet. */
  get isValidEmailShow(): boolean {
    return this.email === '' || isValidEmail(this.email)
  }

  get canSignIn(): boolean {
    return isValidEmail(this.email) && this.password.trim() !== ''
  }

  setEmail(email: string): void {
    this.email = email
  }

  setPassword(password: string): void {
    this.password = password
  }

  togglePasswordVisibility(): void {
    this.isPasswordHidden = !this.isPasswordHidden
  }
}
