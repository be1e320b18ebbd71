/** Phones have emoji of their own. Some desktops and most servers have none, and show empty boxes for them. */
export async function loadEmojiFontIfMissing(): Promise<void> {
  if (!hasEmojiFont()) await import('./emoji.css')
}

/** Letters are drawn in black here, and so is the box that stands for a missing one. */
function hasEmojiFont(): boolean {
  const context = new OffscreenCanvas(16, 16).getContext('2d', { willReadFrequently: true })
  if (!context) return true
  context.font = '12px sans-serif'
  context.fillText('🍲', 0, 12)
  return context.getImageData(0, 0, 16, 16).data.some((value, i) => i % 4 !== 3 && value > 0)
}
