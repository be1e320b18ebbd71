import type { KeyboardEvent } from 'react'
import { hasMouse } from './hasMouse'

/** For a field that searches with every letter: a phone's search key puts the keyboard away, which lies over what was found. */
export function blurOnEnter({ key, keyCode, currentTarget }: KeyboardEvent<HTMLInputElement>): void {
  // 229 ends a composition. `isComposing` doesn't tell: to a phone's keyboard, each word is one until something follows.
  if (key === 'Enter' && keyCode !== 229 && !hasMouse()) currentTarget.blur()
}
