/**
 * Resolves after the next paint, for work that doesn't affect it. Hidden pages never paint, so it resolves after 300 ms
 * at the latest.
 */
export const nextPaint = (): Promise<void> =>
  new Promise((resolve) => {
    const canPaint = 'requestAnimationFrame' in globalThis
    if (canPaint) requestAnimationFrame(() => setTimeout(resolve))
    setTimeout(resolve, canPaint ? 300 : 0)
  })
