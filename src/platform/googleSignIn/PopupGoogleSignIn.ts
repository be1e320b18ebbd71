import { type GoogleSignIn, GoogleSignInError } from './GoogleSignIn'

/** The account chooser is a page of its own, in a window beside the app; it sends the token and closes itself. */
export class PopupGoogleSignIn implements GoogleSignIn {
  private chooser: Window | null = null

  constructor(private readonly chooserUrl: string) {}

  chooseAccount(): Promise<string | undefined> {
    const url = new URL(this.chooserUrl, location.origin)
    url.searchParams.set('hl', document.documentElement.lang)
    const chooser = window.open(url, 'google-sign-in', 'popup,width=440,height=640')
    this.chooser = chooser
    if (!chooser) return Promise.reject(new GoogleSignInError('The browser opened no window'))

    return new Promise((resolve) => {
      const listening = new AbortController()
      const finish = (token?: string) => {
        listening.abort()
        clearInterval(watch)
        resolve(token)
      }
      window.addEventListener(
        'message',
        ({ source, origin, data }) => {
          if (source === chooser && origin === url.origin) finish(data.googleAccessToken)
        },
        listening,
      )
      // The token of a window that has just closed may still be on its way.
      let wasClosed = false
      const watch = setInterval(() => {
        if (wasClosed) finish()
        wasClosed = chooser.closed
      }, 250)
    })
  }

  focusAccountChooser(): void {
    this.chooser?.focus()
  }
}
