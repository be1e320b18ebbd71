import { DeviceUtil } from '../../../core/DeviceUtil'

const blurDuration = 250
const [sharp, blurred] = ['blur(0)', 'blur(24px)']
const easing = 'ease-out'

/** False on low-end phones, because rendering a frame above a blurred page takes several times as long. */
export const supportsPageBlur = () => !DeviceUtil.isLowRamDevice()

/**
 * Blurs the page that contains the element. A `backdrop-filter` on the overlay would let content near the right and
 * bottom edges show through. Returns a function that removes the blur gradually, within `duration` ms.
 */
export function blurPage(element: Element): (duration: number) => void {
  const page = supportsPageBlur() ? element.closest('[data-route]') : undefined
  const blur = page?.animate(
    { filter: [sharp, blurred], easing },
    { duration: blurDuration, fill: 'forwards' },
  )
  return (duration) => {
    blur?.cancel()
    page?.animate({ filter: [blurred, sharp], easing }, duration)
  }
}
