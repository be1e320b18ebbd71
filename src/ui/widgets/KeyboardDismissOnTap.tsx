import type { ReactNode } from 'react'
import { focusedTextField, textFieldSelector } from '../screen/focusedTextField'

/** Blurs the text field on a tap outside it, which hides the on-screen keyboard. */
export function KeyboardDismissOnTap({ children }: { children: ReactNode }) {
  const blurIfOutside = (target: Element) => {
    if (!target.closest(textFieldSelector)) focusedTextField()?.blur()
  }
  return (
    // biome-ignore lint/a11y: not a control, only hides the on-screen keyboard
    <div style={{ display: 'contents' }} onClick={(event) => blurIfOutside(event.target as Element)}>
      {children}
    </div>
  )
}
