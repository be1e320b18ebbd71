/** Google's own way to say who somebody is. */
export interface GoogleSignIn {
  /**
   * Always lets the user choose, also when an account was chosen before. Resolves to the account's access token, or
   * to undefined when the user chose none; rejects with a GoogleSignInError. Call it within a tap.
   */
  chooseAccount(): Promise<string | undefined>
  /** Leads back to the choice where it is still open, as behind the app. Call it within a tap. */
  focusAccountChooser(): void
}

/** The choice could not even be offered. */
export class GoogleSignInError extends Error {}
