export interface GoogleSignIn {
  /**
   * Shows the account chooser, even if an account was chosen before. Resolves to an access token, or to undefined if
   * the user cancels. Rejects with a `GoogleSignInUnavailableError`. Needs a user gesture.
   */
  chooseAccount(): Promise<string | undefined>
  /** Brings the account chooser to the front if it is still open. Needs a user gesture. */
  focusAccountChooser(): void
}

/** The account chooser could not be opened. */
export class GoogleSignInUnavailableError extends Error {}
