import { onNetworkBack } from '../../core/onNetworkBack'

/**
 * In its first minutes the phone hasn't all of the app's drawings yet. One that can't be had stays out of sight, where
 * the browser would put its sign of a broken picture, and comes with the network. Its look is in look.css.
 */
export function mendPictures(): void {
  const mark = (isMissing: boolean) => (event: Event) => {
    if (event.target instanceof HTMLImageElement) event.target.toggleAttribute('data-missing', isMissing)
  }
  document.addEventListener('error', mark(true), true)
  document.addEventListener('load', mark(false), true)
  onNetworkBack(() => {
    for (const image of document.querySelectorAll<HTMLImageElement>('img[data-missing]')) {
      // So the browser fetches it again.
      image.setAttribute('src', image.src)
    }
  })
}
