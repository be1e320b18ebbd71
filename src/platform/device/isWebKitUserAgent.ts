/**
 * True for Safari and all browsers on iOS, which use the same engine. Other browsers also claim to be AppleWebKit, but
 * always version 537. Use feature detection wherever that is possible in pages and workers.
 */
export const isWebKitUserAgent = (userAgent: string | undefined): boolean =>
  /AppleWebKit\/(?!537\b)/.test(userAgent ?? '')
