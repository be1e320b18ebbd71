import type { KeyboardEvent } from 'react'

/**
 * The key code of an Enter that ends an IME composition. `isComposing` is no help: phone keyboards compose every word
 * until another character follows, and Safari ends the composition before the event.
 */
const compositionKeyCode = 229

/** Ignores an Enter that only accepts a word in a Japanese or Chinese keyboard. */
export const isEnterKey = ({ key, keyCode }: KeyboardEvent): boolean =>
  key === 'Enter' && keyCode !== compositionKeyCode
