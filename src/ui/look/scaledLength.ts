/** A length of the design, as a style attribute takes it: it grows with the width of the phone. */
export const scaledLength = (length: number): string => `calc(${length} * var(--u))`

/** The same for a size of type, which also grows for those who have the browser write larger. */
export const scaledFontSize = (size: number): string => `calc(${size} * var(--t))`

/** The height of so many rows of a list, each with up to two lines of type: they grow with it. */
export const scaledRowHeight = (height: number, count = 1): string =>
  `calc(${count} * (${height} * var(--u) + var(--larger)))`
