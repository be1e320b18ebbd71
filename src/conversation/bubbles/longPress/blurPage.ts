import { DeviceUtil } from '../../../core/DeviceUtil'

const blurDuration = 250
const [sharp, blurred] = ['blur(0)', 'blur(24px)']
const easing = 'ease-out'

/** Every frame over a blurred page costs several times what it does over a sharp one: too much for a weak phone. */
export const supportsPageBlur = () => !DeviceUtil.isLowRamDevice()

/**
 * Blurs the page on which the element lies, and not what is behind the overlay: that would let shine through what is
 * near the right and bottom edges. Returns the way back, which takes so many milliseconds.
 */
export function blurPage(element: Element): (time: number) => void {
  const page = supportsPageBlur() ? element.closest('[data-route]') : undefined
  const blur = page?.animate(
    { filter: [sharp, blurred], easing },
    { duration: blurDuration, fill: 'forwards' },
  )
  return (time) => {
    blur?.cancel()
    page?.animate({ filter: [blurred, sharp], easing }, time)
  }
}
