import { visibleWindowSize } from './visibleWindowSize'

/** As a fraction of the screen's height. A lower window means that the keyboard is open. */
const minHeightWithoutKeyboard = 0.75

/** Calls back when a phone's keyboard opens or closes, as the window's height shows. Returns an unsubscribe function. */
export function onKeyboardToggle(callback: (isShown: boolean) => void): () => void {
  const isShown = () => visibleWindowSize().height < minHeightWithoutKeyboard * screenHeight()
  let wasShown = isShown()
  const handleResize = () => {
    if (wasShown === isShown()) return
    wasShown = isShown()
    callback(wasShown)
  }
  window.addEventListener('resize', handleResize)
  return () => window.removeEventListener('resize', handleResize)
}

/** The screen's height in the current orientation. `screen.height` of an iPhone is always the one in portrait. */
function screenHeight(): number {
  const { width, height, orientation } = screen
  return orientation?.type.startsWith('landscape') ? Math.min(width, height) : Math.max(width, height)
}
