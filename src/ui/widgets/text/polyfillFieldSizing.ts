import { measureTextWidth } from './TextMiddleEslipUtil'

/** Polyfill for `field-sizing: content`: fits the width to the text or placeholder. Call it after every change. */
export function polyfillFieldSizing(field: HTMLInputElement | null): void {
  if (!field || !globalThis.CSS || CSS.supports('field-sizing', 'content')) return
  const { font, fontSize } = getComputedStyle(field)
  const width = measureTextWidth(field.value || field.placeholder, font) / Number.parseFloat(fontSize)
  // The extra pixel keeps rounding from cutting off the text.
  field.style.width = `calc(${width}em + 1px)`
}
