import type { ReactNode } from 'react'

const textField = 'input, textarea, [contenteditable]'

/** A tap that no control wants takes the focus from the text field, and with it the keyboard away. */
export function KeyboardDismissOnTap({ children }: { children: ReactNode }) {
  const tapped = (target: Element) => {
    const focused = document.activeElement
    if (focused instanceof HTMLElement && focused.matches(textField) && !target.closest(textField))
      focused.blur()
  }
  return (
    // biome-ignore lint/a11y: there is nothing here for a keyboard to press
    <div style={{ display: 'contents' }} onClick={(event) => tapped(event.target as Element)}>
      {children}
    </div>
  )
}
