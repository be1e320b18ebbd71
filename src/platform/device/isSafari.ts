/**
 * Whether a browser is Safari, as all are beneath on an iPhone. All others that call themselves AppleWebKit have kept the
 * number 537. Only for what neither a page nor a worker can find out otherwise: ask whether a thing is there.
 */
export const isSafari = (userAgent = ''): boolean => /AppleWebKit\/(?!537\b)/.test(userAgent)
