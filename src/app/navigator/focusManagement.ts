import { observable, runInAction } from 'mobx'
import { useEffect, useState } from 'react'
import { navigator, type RouteEntry } from '../../core/navigator/Navigator'
import { nextPaint } from '../../ui/screen/nextPaint'

/** What the app is used with: else it is a keyboard, a mouse or a screen reader. */
export const lastInput = observable({ isFinger: true })
const setIsFinger = (isFinger: boolean) => runInAction(() => Object.assign(lastInput, { isFinger }))

if (typeof document !== 'undefined') {
  document.addEventListener('pointerdown', ({ pointerType }) => setIsFinger(pointerType === 'touch'), true)
  document.addEventListener(
    'keydown',
    (event) => {
      // The keyboard of a phone says no more than this.
      if (event.key !== 'Unidentified' && event.key !== 'Process') setIsFinger(false)
    },
    true,
  )
  // A screen reader taps without a finger.
  document.addEventListener(
    'click',
    ({ detail, isTrusted }) => {
      if (detail === 0 && isTrusted) setIsFinger(false)
    },
    true,
  )
  document.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return
    // Browsers without a back button take it for one, which closes pages, too.
    event.preventDefault()
    navigator.closeTopOverlay()
  })
}

/**
 * Somebody at a keyboard, or with a screen reader, finds the focus within the page or dialog that has opened, and back
 * where it was when it closes. A finger needs none of that, and would see the phone's keyboard come and go.
 */
export function useFocusTrap(element: React.RefObject<HTMLElement | null>, entry: RouteEntry): void {
  // A field in it may take the focus as soon as it is there.
  const [before] = useState(() => document.activeElement)
  const { isClosing } = entry
  useEffect(() => {
    if (lastInput.isFinger || isClosing) return
    const view = element.current!
    if (!entry.keepsKeyboardOpen && !view.contains(document.activeElement))
      view.focus({ preventScroll: true })
    const keepWithin = ({ target }: FocusEvent) => {
      const isBeneath = target instanceof Element && target.closest('[data-route]') && !view.contains(target)
      if (navigator.top === entry && isBeneath) view.focus()
    }
    // What lies beneath anything else can't be reached anyway.
    if (entry.keepsKeyboardOpen) document.addEventListener('focusin', keepWithin)
    return () => {
      document.removeEventListener('focusin', keepWithin)
      // What was closed together with it may have given the focus back already.
      const isLost = document.activeElement === document.body || document.activeElement?.closest('[inert]')
      if (before instanceof HTMLElement && isLost && !lastInput.isFinger)
        before.focus({ preventScroll: true })
    }
  }, [element, entry, before, isClosing])
}

/** The phone's keyboard leaves with the page that it belongs to, and Enter doesn't tap there once more. */
export function useBlurWhenCovered(page: React.RefObject<HTMLElement | null>, isCovered: boolean): void {
  useEffect(() => {
    if (!isCovered) return
    let isWanted = true
    // It has the browser style the page, which the one above would wait for.
    void nextPaint().then(() => {
      const focused = document.activeElement as HTMLElement | null
      if (isWanted && page.current?.contains(focused)) focused!.blur()
    })
    return () => {
      isWanted = false
    }
  }, [page, isCovered])
}

/**
 * Names the page or dialog that it stands in by its heading, or a question without one by what it asks; the content has to
 * be there already.
 */
export function labelByHeading(marker: HTMLElement | null): void {
  const view = marker?.closest('[role="dialog"], main')
  const heading = view?.querySelector('h1, h2, h3') ?? view?.querySelector('[role="dialog"] p')
  if (!heading?.textContent) return
  // The heading may say something else later, or make room for another.
  heading.id ||= crypto.randomUUID()
  view!.setAttribute('aria-labelledby', heading.id)
  view!.setAttribute('aria-label', heading.textContent)
}
