import { retryOnReconnect } from '../../core/retryOnReconnect'

/**
 * When the network is back, reloads images that had failed to load, such as icons that weren't cached yet in the first
 * minutes after installation. Until then, `data-missing` hides them, see look.css.
 */
export function retryImagesOnReconnect(): void {
  const setMissing = (isMissing: boolean) => (event: Event) => {
    if (event.target instanceof HTMLImageElement) event.target.toggleAttribute('data-missing', isMissing)
  }
  document.addEventListener('error', setMissing(true), true)
  document.addEventListener('load', setMissing(false), true)
  retryOnReconnect(() => {
    // Setting `src` to the same URL makes the browser fetch the image again.
    for (const image of document.querySelectorAll<HTMLImageElement>('img[data-missing]')) {
      image.setAttribute('src', image.src)
    }
    // Mask images fire no `error` event, so reload all of them: remove them, force a layout, and put them back.
    const icons = [...document.querySelectorAll<HTMLElement>('[style*="mask-image"]')]
    const maskImages = icons.map(({ style }) => style.webkitMaskImage)
    for (const { style } of icons) style.webkitMaskImage = 'none'
    document.body.getBoundingClientRect()
    icons.forEach(({ style }, index) => {
      style.webkitMaskImage = maskImages[index]!
    })
  })
}
