/**
 * Resolves when what was just drawn is on the screen: what nobody sees can wait for that. A page out of sight isn't
 * drawn, and waits no longer than a moment.
 */
export const nextPaint = (): Promise<void> =>
  new Promise((resolve) => {
    const isDrawn = 'requestAnimationFrame' in globalThis
    if (isDrawn) requestAnimationFrame(() => setTimeout(resolve))
    setTimeout(resolve, isDrawn ? 300 : 0)
  })
