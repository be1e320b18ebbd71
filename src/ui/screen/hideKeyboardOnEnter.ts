import type { KeyboardEvent } from 'react'
import { hasMouse } from './hasMouse'
import { isEnterKey } from './isEnterKey'

/** For fields that search as you type: a phone's search key hides the keyboard, which covers the results. */
export function hideKeyboardOnEnter(event: KeyboardEvent<HTMLInputElement>): void {
  if (isEnterKey(event) && !hasMouse()) event.currentTarget.blur()
}
