import { touchSlop } from '../gestures/useDrag'

const minPressedMs = 100

/**
 * Browsers wait to see whether a finger means to tap before they call anything `:active`. So whatever can be tapped
 * carries `data-pressed` from the moment the finger is down: its look is in look.css.
 */
export function trackPressedElements(): void {
  let pressed: HTMLElement | undefined
  let since = 0
  let start = { x: 0, y: 0 }

  const release = () => {
    const element = pressed
    pressed = undefined
    // A quick tap is still seen.
    setTimeout(
      () => element !== pressed && element?.removeAttribute('data-pressed'),
      minPressedMs + since - performance.now(),
    )
  }
  const press = ({ target, x, y }: PointerEvent) => {
    start = { x, y }
    if (pressed) release()
    if (!(target instanceof Element)) return
    pressed =
      target.closest<HTMLElement>('button:enabled:not([aria-hidden]), a[href], [data-tap]') ?? undefined
    pressed?.setAttribute('data-pressed', '')
    since = performance.now()
  }
  const move = ({ x, y }: PointerEvent) => {
    // It draws something aside.
    if (pressed && Math.hypot(x - start.x, y - start.y) > touchSlop) release()
  }
  // Some elements keep the finger to themselves.
  document.addEventListener('pointerdown', press, true)
  document.addEventListener('pointermove', move, true)
  for (const end of ['pointerup', 'pointercancel']) document.addEventListener(end, release, true)
}
