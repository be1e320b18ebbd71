import { type GoogleSignIn, GoogleSignInUnavailableError } from './GoogleSignIn'

/** Opens the account chooser in a popup, which posts the token to the app and closes itself. */
export class PopupGoogleSignIn implements GoogleSignIn {
  private chooser: Window | null = null

  constructor(private readonly chooserUrl: string) {}

  chooseAccount(): Promise<string | undefined> {
    const url = new URL(this.chooserUrl, location.origin)
    url.searchParams.set('hl', document.documentElement.lang)
    const chooser = window.open(url, 'google-sign-in', 'popup,width=440,height=640')
    this.chooser = chooser
    if (!chooser) return Promise.reject(new GoogleSignInUnavailableError('The browser blocked the popup'))

    return new Promise((resolve) => {
      const abortController = new AbortController()
      const finish = (token?: string) => {
        abortController.abort()
        clearInterval(pollTimer)
        resolve(token)
      }
      window.addEventListener(
        'message',
        ({ source, origin, data }) => {
          if (source === chooser && origin === url.origin) finish(data.googleAccessToken)
        },
        { signal: abortController.signal },
      )
      // Check twice, because the token of a popup that has just closed may still be on its way.
      let wasClosed = false
      const pollTimer = setInterval(() => {
        if (wasClosed) finish()
        wasClosed = chooser.closed
      }, 250)
    })
  }

  focusAccountChooser(): void {
    this.chooser?.focus()
  }
}
