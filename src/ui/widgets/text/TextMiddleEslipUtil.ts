const dots = '...'
let canvas: CanvasRenderingContext2D | undefined

/** `font` is written as in CSS. */
export function widthOf(text: string, font: string): number {
  canvas ??= document.createElement('canvas').getContext('2d')!
  canvas.font = font
  return canvas.measureText(text).width
}

/** Shortens a name so that its start and its end stay readable. */
export const TextMiddleEslipUtil = {
  didExceedMaxLinesText(text: string, font: string, width: number): boolean {
    return widthOf(text, font) > width
  },

  getMiddleEllipsisText(text: string, font: string, width: number): string {
    if (!this.didExceedMaxLinesText(text, font, width)) return text
    const half = (width - widthOf(dots, font)) / 2
    if (half <= 0) return dots
    // Never within what people take for one letter.
    const cuts = [...Array.from(new Intl.Segmenter().segment(text), ({ index }) => index), text.length]
    const isTooWide = (part: string) => widthOf(part, font) > half
    const start = cuts[cuts.findIndex((cut) => isTooWide(text.slice(0, cut))) - 1]
    const end = cuts[cuts.findLastIndex((cut) => isTooWide(text.slice(cut))) + 1]
    return text.slice(0, start) + dots + text.slice(end)
  },
}
