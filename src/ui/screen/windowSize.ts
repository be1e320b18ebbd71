import { heightAboveKeyboard } from './endAboveKeyboard'

let known: { width: number; height: number } | undefined
if (typeof window !== 'undefined') {
  addEventListener('resize', () => {
    known = undefined
  })
}

/** To ask the browser each time would have it lay out the page, finished or not. */
export function windowSize(): { readonly width: number; readonly height: number } {
  known ??= { width: innerWidth, height: heightAboveKeyboard() ?? innerHeight }
  return known
}
