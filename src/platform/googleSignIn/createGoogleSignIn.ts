import type { GoogleSignIn } from './GoogleSignIn'
import { PopupGoogleSignIn } from './PopupGoogleSignIn'

/** Undefined if no account chooser is configured. */
export function createGoogleSignIn(): GoogleSignIn | undefined {
  const chooserUrl: string | undefined = import.meta.env.VITE_GOOGLE_CHOOSER
  return chooserUrl ? new PopupGoogleSignIn(chooserUrl) : undefined
}
