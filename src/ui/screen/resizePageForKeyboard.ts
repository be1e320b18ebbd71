import { isIOS } from '../../platform/device/isIOS'
import { focusedTextField } from './focusedTextField'

/** In pixels. One that isn't on the screen still has a bar there. */
const minKeyboardHeight = 40

/**
 * An iPhone's keyboard lies over the page, which Safari pushes up until the field is in sight. Here it is as on other
 * phones: the page ends where the keyboard begins, and hears that its window has another size.
 */
export function resizePageForKeyboard(): void {
  const { visualViewport: seen } = window
  if (!seen || !isIOS()) return
  // Else Safari zooms in on a field with small letters, and stays there. Two fingers may zoom all the same.
  document.querySelector<HTMLMetaElement>('meta[name="viewport"]')!.content += ', maximum-scale=1'
  let height: number | undefined
  const fit = () => {
    const before = height
    height = heightAboveKeyboard()
    if (height !== before) {
      const { style } = document.documentElement
      style.setProperty('--screen-height', height ? `${height}px` : null)
      style.setProperty('--safe-bottom', height ? '0px' : null)
      dispatchEvent(new Event('resize'))
    }
    const isZoomed = seen.width < document.documentElement.clientWidth - 1
    if (!isZoomed) scrollTo(0, 0)
    if (height && height !== before) focusedTextField()?.scrollIntoView({ block: 'nearest' })
  }
  seen.addEventListener('resize', fit)
  for (const pushed of [seen, window]) pushed.addEventListener('scroll', fit)
}

/** What the keyboard leaves of a page over which it lies. Undefined without one, and on other phones. */
export function heightAboveKeyboard(): number | undefined {
  const { visualViewport: seen } = window
  if (!seen || !isIOS()) return undefined
  const { clientWidth, clientHeight } = document.documentElement
  // Whoever has zoomed in sees less of the width, too.
  const height = Math.round((seen.height / seen.width) * clientWidth)
  return clientHeight - height < minKeyboardHeight ? undefined : height
}
