import { makeAutoObservable } from 'mobx'
import { isValidEmail } from '../credentials/isValidEmail'

/** The input of the email form. Sent exactly as typed, without trimming. */
export class EmailInputLogic {
  email = ''
  password = ''
  isPasswordHidden = true

  constructor() {
    makeAutoObservable(this)
  }

  /** An empty field shows no error yet. */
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
