import { maxTapMovement } from '../gestures/useDrag'

const minPressedMs = 100

/**
 * Sets `data-pressed` on tappable elements as soon as a finger is down (see look.css). Browsers delay `:active` until
 * they know that it isn't a scroll.
 */
export function trackPressedElements(): void {
  let pressed: HTMLElement | undefined
  let pressedAt = 0
  let startPoint = { x: 0, y: 0 }

  const release = () => {
    const element = pressed
    pressed = undefined
    // Keeps the highlight visible after a quick tap.
    setTimeout(
      () => {
        const isPressedAgain = element === pressed
        if (!isPressedAgain) element?.removeAttribute('data-pressed')
      },
      minPressedMs + pressedAt - performance.now(),
    )
  }
  const press = ({ target, x, y }: PointerEvent) => {
    startPoint = { x, y }
    if (pressed) release()
    if (!(target instanceof Element)) return
    pressed =
      target.closest<HTMLElement>('button:enabled:not([aria-hidden]), a[href], [data-tap]') ?? undefined
    pressed?.setAttribute('data-pressed', '')
    pressedAt = performance.now()
  }
  const move = ({ x, y }: PointerEvent) => {
    // The finger is scrolling or dragging, not tapping.
    if (pressed && Math.hypot(x - startPoint.x, y - startPoint.y) > maxTapMovement) release()
  }
  // Listens in the capture phase, because some elements stop the propagation of pointer events.
  document.addEventListener('pointerdown', press, true)
  document.addEventListener('pointermove', move, true)
  for (const end of ['pointerup', 'pointercancel']) document.addEventListener(end, release, true)
}
