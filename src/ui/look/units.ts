/** A length of the design, as a style attribute takes it: it grows with the width of the phone. */
export const units = (length: number): string => `calc(${length} * var(--u))`
