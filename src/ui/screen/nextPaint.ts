/** In milliseconds. Needed for hidden pages, which never paint. */
const paintTimeout = 300

/** Resolves after the next paint, for work that doesn't affect it. */
export const nextPaint = (): Promise<void> =>
  new Promise((resolve) => {
    const canPaint = 'requestAnimationFrame' in globalThis
    if (canPaint) requestAnimationFrame(() => setTimeout(resolve))
    setTimeout(resolve, canPaint ? paintTimeout : 0)
  })
