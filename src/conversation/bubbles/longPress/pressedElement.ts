/** Where a pressed element lies on its page when it isn't enlarged by the press, in pixels. */
export function getUnscaledBounds(pressed: HTMLElement) {
  const page = pressed.closest('[data-route]')?.getBoundingClientRect() ?? { top: 0, left: 0 }
  const shown = pressed.getBoundingClientRect()
  const { offsetWidth: width, offsetHeight: height } = pressed
  return {
    top: shown.top + (shown.height - height) / 2 - page.top,
    left: shown.left + (shown.width - width) / 2 - page.left,
    width,
    height,
  }
}

/** Looks the same without doing anything. What is around the element decides how it looks, so that comes along. */
export function cloneWithStyles(pressed: HTMLElement): HTMLElement {
  const around = pressed.parentElement!.cloneNode(false) as HTMLElement
  const copy = pressed.cloneNode(true) as HTMLElement
  delete copy.dataset.held
  // What it lies in may scroll.
  around.inert = true
  Object.assign(around.style, { display: 'block', margin: 0, padding: 0 })
  // A room names colours and a type of its own, which hold for all that lies in it. Firefox can't list them.
  for (const [name, [value]] of pressed.parentElement!.computedStyleMap?.() ?? []) {
    if (name.startsWith('--')) around.style.setProperty(name, String(value))
  }
  Object.assign(copy.style, { width: '100%', margin: 0 })
  for (const touched of copy.querySelectorAll('[data-pressed]')) touched.removeAttribute('data-pressed')
  // Otherwise the pictures would come in a frame later.
  for (const image of copy.querySelectorAll('img')) image.decoding = 'sync'
  around.append(copy)
  return around
}
