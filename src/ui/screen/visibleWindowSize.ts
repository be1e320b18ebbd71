import { heightAboveIOSKeyboard } from './resizePageForKeyboard'

let cachedSize: { width: number; height: number } | undefined
if (typeof window !== 'undefined') {
  addEventListener('resize', () => {
    cachedSize = undefined
  })
}

/** The window's size without the on-screen keyboard. Cached, because reading it can force a synchronous layout. */
export function visibleWindowSize(): { readonly width: number; readonly height: number } {
  cachedSize ??= { width: innerWidth, height: heightAboveIOSKeyboard() ?? innerHeight }
  return cachedSize
}
