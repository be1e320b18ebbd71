import { isIOS } from '../../platform/device/isIOS'
import { focusedTextField } from './focusedTextField'

/** In pixels. Includes the toolbar that iOS shows while a hardware keyboard is in use. */
const minKeyboardHeight = 40

/**
 * Shrinks the page to the space above an iPhone's keyboard and fires `resize`, as other phones do. Safari would keep the
 * page's height and scroll it up until the text field is visible.
 */
export function resizePageForKeyboard(): void {
  const { visualViewport } = window
  if (!visualViewport || !isIOS()) return
  // Stops Safari from zooming in, and staying there, when a text field with a small font gets focus. Pinch zoom still
  // works.
  document.querySelector<HTMLMetaElement>('meta[name="viewport"]')!.content += ', maximum-scale=1'
  let height: number | undefined
  const update = () => {
    const previousHeight = height
    height = heightAboveIOSKeyboard()
    const hasHeightChanged = height !== previousHeight
    if (hasHeightChanged) {
      const { style } = document.documentElement
      style.setProperty('--screen-height', height ? `${height}px` : null)
      style.setProperty('--safe-bottom', height ? '0px' : null)
      dispatchEvent(new Event('resize'))
    }
    const isZoomed = visualViewport.width < document.documentElement.clientWidth - 1
    if (!isZoomed) scrollTo(0, 0)
    if (height && hasHeightChanged) focusedTextField()?.scrollIntoView({ block: 'nearest' })
  }
  visualViewport.addEventListener('resize', update)
  for (const target of [visualViewport, window]) target.addEventListener('scroll', update)
}

/** The height of the page above an iPhone's open keyboard. Undefined while it is closed, and on other devices. */
export function heightAboveIOSKeyboard(): number | undefined {
  const { visualViewport } = window
  if (!visualViewport || !isIOS()) return undefined
  const { clientWidth, clientHeight } = document.documentElement
  // With pinch zoom, the visual viewport is smaller in both directions. Scale its height back up.
  const height = Math.round((visualViewport.height / visualViewport.width) * clientWidth)
  return clientHeight - height < minKeyboardHeight ? undefined : height
}
