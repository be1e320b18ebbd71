import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { create, type Font } from 'fontkit'
import { fonts } from './Slide'

const require = createRequire(import.meta.url)

/** A glyph as an SVG path in font units, with the y axis pointing up. */
interface PositionedGlyph {
  svgPath: string
  x: number
  y: number
  scale: number
}

export interface TextLine {
  width: number
  glyphs: PositionedGlyph[]
}

/**
 * Breaks text in any major script into lines of at most `width`. Fallback fonts consist of hundreds of small files, so
 * only those with needed characters are opened.
 */
export function layoutText(text: string, width: number, size: number, font: keyof typeof fonts): TextLine[] {
  const fallbackFonts = fallbackFontFiles(text, font === 'sans' ? 400 : 700)
  // If one Latin word needs a fallback font, all of them use it.
  const latinFonts = /(?![ -\u00ff])\p{Script=Latin}/u.test(text) ? fallbackFonts : [deckFontFile(font)]
  const lines: TextLine[] = []
  for (const paragraph of text.split('\n')) {
    let line: TextLine = { width: 0, glyphs: [] }
    lines.push(line)
    for (const word of splitAtBreakOpportunities(paragraph)) {
      const { glyphs, width: wordWidth } = layoutWord(
        word,
        latin1Pattern.test(word) ? latinFonts : fallbackFonts,
        size,
      )
      if (line.width > 0 && line.width + wordWidth > width) {
        line = { width: 0, glyphs: [] }
        lines.push(line)
        // Leave out the space at the line break.
        if (!word.trim()) continue
      }
      for (const glyph of glyphs) line.glyphs.push({ ...glyph, x: glyph.x + line.width })
      line.width += wordWidth
    }
  }
  return lines
}

/** Splits a text where lines may break: not before closing punctuation, nor after opening punctuation. */
export function splitAtBreakOpportunities(text: string): string[] {
  const words: string[] = []
  for (const { segment } of new Intl.Segmenter(undefined, { granularity: 'word' }).segment(text)) {
    const previous = words.at(-1)
    const isClosing = /^[\p{Pe}\p{Pf}\p{Po}\p{Pd}]/u.test(segment)
    const isAfterOpening = previous && /[\p{Ps}\p{Pi}]$/u.test(previous)
    if (previous && (isClosing || isAfterOpening)) {
      words[words.length - 1] = previous + segment
    } else words.push(segment)
  }
  return words
}

function layoutWord(word: string, files: FontFile[], size: number): TextLine {
  const line: TextLine = { width: 0, glyphs: [] }
  for (const { file, text } of splitIntoFontRuns(word, files)) {
    const font = openFont(file)
    // Fallback fonts have larger letters at the same size.
    const scale = (size * (file.weight ? 0.92 : 1)) / font.unitsPerEm
    const { glyphs, positions } = font.layout(text)
    for (const [index, { path }] of glyphs.entries()) {
      const { xAdvance, xOffset, yOffset } = positions[index]!
      line.glyphs.push({
        svgPath: path.toSVG(),
        x: line.width + xOffset * scale,
        y: yOffset * scale,
        scale,
      })
      line.width += xAdvance * scale
    }
  }
  return line
}

/**
 * Groups consecutive characters from the same font file, so that combining marks are positioned correctly. Drops
 * characters that no font has.
 */
function splitIntoFontRuns(word: string, files: FontFile[]): { file: FontFile; text: string }[] {
  const runs: { file: FontFile; text: string }[] = []
  for (const character of word) {
    const codePoint = character.codePointAt(0)!
    const file = files.find(
      (file) =>
        file.codePointRanges.some(([first, last]) => codePoint >= first && codePoint <= last) &&
        openFont(file).hasGlyphForCodePoint(codePoint),
    )
    const last = runs.at(-1)
    if (file && last?.file === file) last.text += character
    else if (file) runs.push({ file, text: character })
  }
  return runs
}

interface FontFile {
  path: string
  codePointRanges: [first: number, last: number][]
  /** Only for variable fonts. */
  weight?: number
}

/** Matches text that the deck's own fonts can show. */
export const latin1Pattern = /^[\n -\u00ff\u2010-\u2044€™]*$/

const deckFontFile = (font: keyof typeof fonts): FontFile => {
  const { file, weight } = fonts[font]
  return {
    path: `@fontsource/${file}/files/${file}-latin-${weight}-normal.woff`,
    codePointRanges: [[0, 0xffff]],
  }
}

/**
 * Lists the fonts for all scripts. Some Chinese characters look different in Japanese text, which can be recognized by
 * its kana.
 */
const fallbackFontFiles = (text: string, weight: number): FontFile[] => {
  const hanFont = /[\u3040-\u30ff]/.test(text) ? 'noto-sans-jp' : 'noto-sans-sc'
  return ['noto-sans', 'noto-sans-thai', hanFont, 'noto-sans-kr'].flatMap((name) => fontFilesOf(name, weight))
}

function fontFilesOf(name: string, weight: number): FontFile[] {
  const unicodeRanges: Record<string, string> = require(`@fontsource-variable/${name}/unicode.json`)
  return Object.entries(unicodeRanges).map(([part, ranges]) => ({
    path: `@fontsource-variable/${name}/files/${name}-${part.replace(/[[\]]/g, '')}-wght-normal.woff2`,
    codePointRanges: ranges.split(',').map((range) => {
      const [first, last = first] = range.replace('U+', '').split('-')
      return [Number.parseInt(first!, 16), Number.parseInt(last!, 16)]
    }),
    weight,
  }))
}

const fontCache = new Map<string, Font>()

function openFont({ path, weight }: FontFile): Font {
  const key = `${path} ${weight}`
  const cachedFont = fontCache.get(key)
  if (cachedFont) return cachedFont
  const font = create(readFileSync(require.resolve(path))) as Font
  const fontWithWeight = weight ? font.getVariation({ wght: weight }) : font
  fontCache.set(key, fontWithWeight)
  return fontWithWeight
}
