import type { GoogleSignIn } from './GoogleSignIn'
import { PopupGoogleSignIn } from './PopupGoogleSignIn'

/** Undefined when the settings name no account chooser. */
export function createGoogleSignIn(): GoogleSignIn | undefined {
  const address: string | undefined = import.meta.env.VITE_GOOGLE_CHOOSER
  return address ? new PopupGoogleSignIn(address) : undefined
}
