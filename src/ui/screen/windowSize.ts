import { heightAboveKeyboard } from './resizePageForKeyboard'

let cachedSize: { width: number; height: number } | undefined
if (typeof window !== 'undefined') {
  addEventListener('resize', () => {
    cachedSize = undefined
  })
}

/** To ask the browser each time would have it lay out the page, finished or not. */
export function windowSize(): { readonly width: number; readonly height: number } {
  cachedSize ??= { width: innerWidth, height: heightAboveKeyboard() ?? innerHeight }
  return cachedSize
}
