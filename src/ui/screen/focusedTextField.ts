export const textFieldSelector = 'input, textarea, [contenteditable]'

/** While there is one, the phone shows its keyboard; `blur` puts it away. */
export function focusedTextField(): HTMLElement | undefined {
  const { activeElement: focused } = document
  return focused instanceof HTMLElement && focused.matches(textFieldSelector) ? focused : undefined
}
