/** Phones come with an emoji font. Some desktops and most servers don't, and would show empty boxes. */
export async function loadEmojiFontIfMissing(): Promise<void> {
  if (!hasEmojiFont()) await import('./emoji.css')
}

/** Draws an emoji and looks for color: the box for a missing character would be black. */
function hasEmojiFont(): boolean {
  const context = new OffscreenCanvas(16, 16).getContext('2d', { willReadFrequently: true })
  if (!context) return true
  context.font = '12px sans-serif'
  context.fillText('🍲', 0, 12)
  return context.getImageData(0, 0, 16, 16).data.some((value, i) => {
    const isAlpha = i % 4 === 3
    return !isAlpha && value > 0
  })
}
