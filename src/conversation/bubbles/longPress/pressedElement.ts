/** Returns the bounds of a pressed element on its page in px, without its enlargement. */
export function getUnscaledBoundsInPage(pressed: HTMLElement) {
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

/** Returns a non-interactive copy that looks the same, inside a copy of its parent, on whose styles it depends. */
export function cloneWithParent(pressed: HTMLElement): HTMLElement {
  const parent = pressed.parentElement!.cloneNode(false) as HTMLElement
  const clone = pressed.cloneNode(true) as HTMLElement
  delete clone.dataset.held
  // `inert` belongs on this copy and not on the overlay's element around it, which has to scroll long messages.
  parent.inert = true
  Object.assign(parent.style, { display: 'block', margin: 0, padding: 0 })
  // Game rooms define their own colors and fonts as custom properties. Firefox doesn't support `computedStyleMap`.
  for (const [name, [value]] of pressed.parentElement!.computedStyleMap?.() ?? []) {
    if (name.startsWith('--')) parent.style.setProperty(name, String(value))
  }
  Object.assign(clone.style, { width: '100%', margin: 0 })
  for (const pressedDescendant of clone.querySelectorAll('[data-pressed]'))
    pressedDescendant.removeAttribute('data-pressed')
  // Otherwise, images would appear one frame later.
  for (const image of clone.querySelectorAll('img')) image.decoding = 'sync'
  parent.append(clone)
  return parent
}
