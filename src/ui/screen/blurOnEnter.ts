import type { KeyboardEvent } from 'react'
import { hasMouse } from './hasMouse'

/** For fields that search as you type: a phone's search key hides the keyboard, which covers the results. */
export function blurOnEnter({ key, keyCode, currentTarget }: KeyboardEvent<HTMLInputElement>): void {
  // Key code 229 is an Enter that ends an IME composition. `isComposing` is no help: phone keyboards compose every word
  // until another character follows.
  if (key === 'Enter' && keyCode !== 229 && !hasMouse()) currentTarget.blur()
}
