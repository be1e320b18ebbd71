const threeDots = '...'
let canvas: CanvasRenderingContext2D | undefined

/** `font` is written as in CSS. */
export function measureTextWidth(text: string, font: string): number {
  canvas ??= document.createElement('canvas').getContext('2d')!
  canvas.font = font
  return canvas.measureText(text).width
}

/** Shortens a name so that its start and its end stay readable. */
export const TextMiddleEslipUtil = {
  didExceedMaxLinesText(text: string, font: string, width: number): boolean {
    return measureTextWidth(text, font) > width
  },

  getMiddleEllipsisText(text: string, font: string, width: number): string {
    if (!this.didExceedMaxLinesText(text, font, width)) return text
    const half = (width - measureTextWidth(threeDots, font)) / 2
    if (half <= 0) return threeDots
    // Never within what people take for one letter.
    const cuts = [...Array.from(new Intl.Segmenter().segment(text), ({ index }) => index), text.length]
    const isTooWide = (part: string) => measureTextWidth(part, font) > half
    const start = cuts[cuts.findIndex((cut) => isTooWide(text.slice(0, cut))) - 1]
    const end = cuts[cuts.findLastIndex((cut) => isTooWide(text.slice(cut))) + 1]
    return text.slice(0, start) + threeDots + text.slice(end)
  },
}
