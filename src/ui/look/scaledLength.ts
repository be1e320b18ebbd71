/** Width of the phone in the design. Lengths in design units are scaled from it. */
export const designWidth = 393

/** Converts a length from the design to a CSS value that scales with the width of the screen. */
export const scaledLength = (length: number): string => `calc(${length} * var(--u))`

/** Converts a font size from the design to a CSS value that also follows the browser's font size setting. */
export const scaledFontSize = (size: number): string => `calc(${size} * var(--t))`

/** The height of `count` list rows with up to two lines of text each. Rows grow with the font size. */
export const scaledRowHeight = (height: number, count = 1): string =>
  `calc(${count} * (${height} * var(--u) + var(--larger)))`
