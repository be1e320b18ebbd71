import type { KeyboardEvent } from 'react'
import { hasMouse } from './hasMouse'

/**
 * The key code of an Enter that ends an IME composition. `isComposing` is no help: phone keyboards compose every word
 * until another character follows.
 */
const compositionKeyCode = 229

/** For fields that search as you type: a phone's search key hides the keyboard, which covers the results. */
export function hideKeyboardOnEnter({ key, keyCode, currentTarget }: KeyboardEvent<HTMLInputElement>): void {
  if (key === 'Enter' && keyCode !== compositionKeyCode && !hasMouse()) currentTarget.blur()
}
