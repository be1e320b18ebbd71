import { navigator } from '../../core/navigator/Navigator'

/** In milliseconds and pixels: what comes so soon and so near belongs to the tap before it. */
const [soon, near] = [300, 24]

/**
 * Some people tap everything twice. The second tap would fall on what the first has opened, and close it again or go on
 * from there.
 */
export function holdDoubleTaps(): void {
  let last = { time: -soon, x: 0, y: 0, depth: 0 }
  document.addEventListener(
    'click',
    (event) => {
      // Keys and screen readers click as well.
      if (event.detail === 0) return
      const { timeStamp: time, clientX: x, clientY: y } = event
      const isSecond = time - last.time < soon && Math.hypot(x - last.x, y - last.y) < near
      const hasOpened = navigator.stack.length > last.depth
      last = { time, x, y, depth: navigator.stack.length }
      if (!isSecond || !hasOpened) return
      event.preventDefault()
      event.stopPropagation()
    },
    true,
  )
}
