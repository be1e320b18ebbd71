import { onReconnect } from '../../core/onReconnect'

/**
 * In its first minutes the phone hasn't all of the app's drawings yet. One that can't be had stays out of sight, where
 * the browser would put its sign of a broken picture, and comes with the network. Its look is in look.css.
 */
export function retryFailedImages(): void {
  const mark = (isMissing: boolean) => (event: Event) => {
    if (event.target instanceof HTMLImageElement) event.target.toggleAttribute('data-missing', isMissing)
  }
  document.addEventListener('error', mark(true), true)
  document.addEventListener('load', mark(false), true)
  onReconnect(() => {
    // So the browser fetches them again.
    for (const image of document.querySelectorAll<HTMLImageElement>('img[data-missing]')) {
      image.setAttribute('src', image.src)
    }
    // Of an icon that takes its colour from here nobody says whether its shape is missing.
    const icons = [...document.querySelectorAll<HTMLElement>('[style*="mask-image"]')]
    const shapes = icons.map(({ style }) => style.webkitMaskImage)
    for (const { style } of icons) style.webkitMaskImage = 'none'
    document.body.getBoundingClientRect()
    icons.forEach(({ style }, index) => {
      style.webkitMaskImage = shapes[index]!
    })
  })
}
