import { useEffect } from 'react'
import { navigator } from '../../core/navigator/Navigator'

let usesFinger = true
if (typeof document !== 'undefined') {
  document.addEventListener('pointerdown', ({ pointerType }) => (usesFinger = pointerType === 'touch'), true)
  document.addEventListener(
    'keydown',
    (event) => {
      // The keyboard of a phone says no more than this.
      if (event.key !== 'Unidentified' && event.key !== 'Process') usesFinger = false
    },
    true,
  )
  document.addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !event.defaultPrevented && !event.isComposing) navigator.dismiss()
  })
}

/**
 * Somebody at a keyboard finds the focus within the dialog that has opened, and back where it was when it closes. A
 * finger needs none of that, and would see the phone's keyboard come and go.
 */
export function useFocusWithin(element: React.RefObject<HTMLElement | null>, isDialog: boolean): void {
  useEffect(() => {
    if (!isDialog || usesFinger) return
    const before = document.activeElement
    const dialog = element.current!
    if (!dialog.contains(before)) dialog.focus()
    const keepWithin = ({ target }: FocusEvent) => {
      const isTop = navigator.top?.name === dialog.closest<HTMLElement>('[data-route]')?.dataset.route
      const isBeneath =
        target instanceof Element && target.closest('[data-route]') && !dialog.contains(target)
      if (isTop && isBeneath) dialog.focus()
    }
    document.addEventListener('focusin', keepWithin)
    return () => {
      document.removeEventListener('focusin', keepWithin)
      if (before instanceof HTMLElement) before.focus({ preventScroll: true })
    }
  }, [element, isDialog])
}

/** Names the dialog that it stands in by its heading; its content has to be there already. */
export function nameDialog(marker: HTMLElement | null): void {
  const dialog = marker?.closest('[role="dialog"]')
  const heading = dialog?.querySelector('h1, h2, h3')?.textContent
  if (heading) dialog!.setAttribute('aria-label', heading)
}
