import { measureTextWidth } from './TextMiddleEslipUtil'

/** Gives a field the width of its text, or of its hint, where the browser doesn't (`field-sizing`). For each new text. */
export function fitInputWidth(field: HTMLInputElement | null): void {
  if (!field || !globalThis.CSS || CSS.supports('field-sizing', 'content')) return
  const { font, fontSize } = getComputedStyle(field)
  const width = measureTextWidth(field.value || field.placeholder, font) / Number.parseFloat(fontSize)
  // Rounding would cut it.
  field.style.width = `calc(${width}em + 1px)`
}
