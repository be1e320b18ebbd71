import type { ReactNode } from 'react'
import { focusedTextField, textFieldSelector } from '../screen/focusedTextField'

/** A tap that no control wants takes the focus from the text field, and with it the keyboard away. */
export function KeyboardDismissOnTap({ children }: { children: ReactNode }) {
  const tapped = (target: Element) => {
    if (!target.closest(textFieldSelector)) focusedTextField()?.blur()
  }
  return (
    // biome-ignore lint/a11y: there is nothing here for a keyboard to press
    <div style={{ display: 'contents' }} onClick={(event) => tapped(event.target as Element)}>
      {children}
    </div>
  )
}
