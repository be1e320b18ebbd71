const dots = '...'
let canvas: CanvasRenderingContext2D | undefined

/** `font` is written as in CSS. */
function widthOf(text: string, font: string): number {
  canvas ??= document.createElement('canvas').getContext('2d')!
  canvas.font = font
  return canvas.measureText(text).width
}

/** How many of the characters fit, taken one after the other. */
function countFitting(characters: readonly string[], font: string, width: number): number {
  let text = ''
  const firstTooMany = characters.findIndex((character) => {
    text += character
    return widthOf(text, font) > width
  })
  return firstTooMany < 0 ? characters.length : firstTooMany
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
    const characters = [...text]
    const head = countFitting(characters, font, half)
    const tail = countFitting(characters.toReversed(), font, half)
    return characters.slice(0, head).join('') + dots + characters.slice(characters.length - tail).join('')
  },
}
