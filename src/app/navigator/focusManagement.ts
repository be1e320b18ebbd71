import { observable, runInAction } from 'mobx'
import { useEffect, useState } from 'react'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { nextPaint } from '../../ui/screen/nextPaint'

/** Whether the latest input was a touch, and not from a keyboard, mouse or screen reader. */
export const lastInput = observable({ isTouch: true })
const setIsTouch = (isTouch: boolean) => runInAction(() => Object.assign(lastInput, { isTouch }))

if (typeof document !== 'undefined') {
  document.addEventListener('pointerdown', ({ pointerType }) => setIsTouch(pointerType === 'touch'), true)
  document.addEventListener(
    'keydown',
    (event) => {
      // On-screen keyboards send only these two keys.
      if (event.key !== 'Unidentified' && event.key !== 'Process') setIsTouch(false)
    },
    true,
  )
  // Screen readers send clicks without a pointer.
  document.addEventListener(
    'click',
    ({ detail, isTrusted }) => {
      if (detail === 0 && isTrusted) setIsTouch(false)
    },
    true,
  )
  document.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return
    // Escape only closes overlays. Browsers where it counts as "back" (`CloseWatcher`) would close whole pages, too.
    event.preventDefault()
    navigator.closeTopOverlay()
  })
}

/**
 * For keyboard and screen reader users: moves the focus into a page or dialog when it opens, and back when it closes.
 * With touch input, that would only make the on-screen keyboard pop up and disappear.
 */
export function useRouteFocus(element: React.RefObject<HTMLElement | null>, entry: RouteEntry): void {
  // Read during the first render, because a field with autofocus takes the focus before the effect runs.
  const [previousFocus] = useState(() => document.activeElement)
  const { isClosing } = entry
  useEffect(() => {
    if (lastInput.isTouch || isClosing) return
    const view = element.current!
    if (!entry.keepsKeyboardOpen && !view.contains(document.activeElement))
      view.focus({ preventScroll: true })
    const trapFocus = ({ target }: FocusEvent) => {
      const isInOtherRoute =
        target instanceof Element && target.closest('[data-route]') && !view.contains(target)
      if (navigator.top === entry && isInOtherRoute) view.focus()
    }
    // A route that keeps the keyboard open doesn't make the pages underneath inert, so the focus could move there.
    if (entry.keepsKeyboardOpen) document.addEventListener('focusin', trapFocus)
    return () => {
      document.removeEventListener('focusin', trapFocus)
      // Another route that closed at the same time may have restored the focus already.
      const isLost = document.activeElement === document.body || document.activeElement?.closest('[inert]')
      if (previousFocus instanceof HTMLElement && isLost && !lastInput.isTouch)
        previousFocus.focus({ preventScroll: true })
    }
  }, [element, entry, previousFocus, isClosing])
}

/** Blurs a covered page, so that its on-screen keyboard closes and Enter doesn't press a button there. */
export function useUnfocusWhenCovered(page: React.RefObject<HTMLElement | null>, isCovered: boolean): void {
  useEffect(() => {
    if (!isCovered) return
    let isCurrent = true
    // `blur` triggers a style recalculation that would delay the page on top.
    void nextPaint().then(() => {
      const focused = document.activeElement as HTMLElement | null
      if (isCurrent && page.current?.contains(focused)) focused!.blur()
    })
    return () => {
      isCurrent = false
    }
  }, [page, isCovered])
}

/**
 * Labels the page or dialog around the marker with its heading, or a dialog without a heading with its text. The
 * content has to be rendered before the marker.
 */
export function labelByHeading(marker: HTMLElement | null): void {
  const view = marker?.closest('[role="dialog"], main')
  const heading = view?.querySelector('h1, h2, h3') ?? view?.querySelector('[role="dialog"] p')
  if (!heading?.textContent) return
  // `aria-labelledby` follows changes of the heading's text. `aria-label` still works when the heading is replaced.
  heading.id ||= crypto.randomUUID()
  view!.setAttribute('aria-labelledby', heading.id)
  view!.setAttribute('aria-label', heading.textContent)
}
