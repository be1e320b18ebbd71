/** A length of the design, as a style attribute takes it: it grows with the width of the phone. */
export const units = (length: number): string => `calc(${length} * var(--u))`

/** The same for a size of type, which also grows for those who have the browser write larger. */
export const typeUnits = (size: number): string => `calc(${size} * var(--t))`
