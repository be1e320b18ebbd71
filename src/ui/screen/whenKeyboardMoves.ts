import { windowSize } from './windowSize'

/** The page is as high as the keyboard leaves it; browsers say no more than that. Returns the way to stop. */
export function whenKeyboardMoves(callback: (isShown: boolean) => void): () => void {
  const isShown = () => windowSize().height < 0.75 * window.screen.height
  let wasShown = isShown()
  const resized = () => {
    if (wasShown === isShown()) return
    wasShown = isShown()
    callback(wasShown)
  }
  window.addEventListener('resize', resized)
  return () => window.removeEventListener('resize', resized)
}
