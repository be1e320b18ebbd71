export const textFieldSelector = 'input, textarea, [contenteditable]'

/** While a text field has focus, phones show their keyboard. Calling `blur` on the field hides it. */
export function focusedTextField(): HTMLElement | undefined {
  const { activeElement } = document
  return activeElement instanceof HTMLElement && activeElement.matches(textFieldSelector)
    ? activeElement
    : undefined
}
