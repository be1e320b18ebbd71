import { windowSize } from './windowSize'

/** The page is as high as the keyboard leaves it; browsers say no more than that. Returns the way to stop. */
export function onKeyboardToggle(callback: (isShown: boolean) => void): () => void {
  const isShown = () => windowSize().height < 0.75 * screenHeight()
  let wasShown = isShown()
  const resized = () => {
    if (wasShown === isShown()) return
    wasShown = isShown()
    callback(wasShown)
  }
  window.addEventListener('resize', resized)
  return () => window.removeEventListener('resize', resized)
}

/** As the phone is held; an iPhone says its own `height` as if it were always upright. */
function screenHeight(): number {
  const { width, height, orientation } = screen
  return orientation?.type.startsWith('landscape') ? Math.min(width, height) : Math.max(width, height)
}
