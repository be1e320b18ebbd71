/** True on iPhones and iPads. Detected by the CSS property for their long-press menu, which only iOS supports. */
export const isIOS = (): boolean => globalThis.CSS?.supports?.('-webkit-touch-callout', 'none') ?? false
