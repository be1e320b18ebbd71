export const textFieldSelector = 'input, textarea, [contenteditable]'

/** Returns the text field that has focus. Phones show their keyboard as long as there is one, and `blur()` hides it. */
export function focusedTextField(): HTMLElement | undefined {
  const { activeElement } = document
  return activeElement instanceof HTMLElement && activeElement.matches(textFieldSelector)
    ? activeElement
    : undefined
}
