const ellipsis = '...'
let context: CanvasRenderingContext2D | undefined

/** `font` is a CSS `font` value, such as "600 16px Roboto". */
export function measureTextWidth(text: string, font: string): number {
  context ??= document.createElement('canvas').getContext('2d')!
  context.font = font
  return context.measureText(text).width
}

/** Truncates a text in the middle, as in "Our...den". */
export const TextMiddleEslipUtil = {
  didExceedMaxLinesText(text: string, font: string, width: number): boolean {
    return measureTextWidth(text, font) > width
  },

  getMiddleEllipsisText(text: string, font: string, width: number): string {
    if (!this.didExceedMaxLinesText(text, font, width)) return text
    const halfWidth = (width - measureTextWidth(ellipsis, font)) / 2
    if (halfWidth <= 0) return ellipsis
    // Only cut between graphemes, not within an emoji.
    const boundaries = [...Array.from(new Intl.Segmenter().segment(text), ({ index }) => index), text.length]
    const isTooWide = (part: string) => measureTextWidth(part, font) > halfWidth
    const start = boundaries[boundaries.findIndex((boundary) => isTooWide(text.slice(0, boundary))) - 1]
    const end = boundaries[boundaries.findLastIndex((boundary) => isTooWide(text.slice(boundary))) + 1]
    return text.slice(0, start) + ellipsis + text.slice(end)
  },
}
