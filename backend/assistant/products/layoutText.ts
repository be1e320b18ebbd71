import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { create, type Font } from 'fontkit'
import { fonts } from './Slide'

const require = createRequire(import.meta.url)

/** A letter as an SVG path in units of its font, which count upwards. */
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
 * Sets a text in any of the world's larger scripts, in lines no wider than `width`. Words that the deck's own font lacks
 * are set in others, which come in hundreds of small files: only those are opened that the text needs.
 */
export function layoutText(text: string, width: number, size: number, font: keyof typeof fonts): TextLine[] {
  const others = fallbackFontFiles(text, font === 'sans' ? 400 : 700)
  // Words of one language stay in one font.
  const own = /(?![ -\u00ff])\p{Script=Latin}/u.test(text) ? others : [deckFontFile(font)]
  const lines: TextLine[] = []
  for (const paragraph of text.split('\n')) {
    let line: TextLine = { width: 0, glyphs: [] }
    lines.push(line)
    for (const word of splitAtLineBreaks(paragraph)) {
      const { glyphs, width: wordWidth } = layoutWord(word, latinOnlyPattern.test(word) ? own : others, size)
      if (line.width > 0 && line.width + wordWidth > width) {
        line = { width: 0, glyphs: [] }
        lines.push(line)
        if (!word.trim()) continue
      }
      for (const letter of glyphs) line.glyphs.push({ ...letter, x: letter.x + line.width })
      line.width += wordWidth
    }
  }
  return lines
}

/** Where a line may end. No line begins with a closing mark or ends with an opening one. */
export function splitAtLineBreaks(text: string): string[] {
  const words: string[] = []
  for (const { segment } of new Intl.Segmenter(undefined, { granularity: 'word' }).segment(text)) {
    const last = words.at(-1)
    if (last && (/^[\p{Pe}\p{Pf}\p{Po}\p{Pd}]/u.test(segment) || /[\p{Ps}\p{Pi}]$/u.test(last))) {
      words[words.length - 1] = last + segment
    } else words.push(segment)
  }
  return words
}

function layoutWord(word: string, files: FontFile[], size: number): TextLine {
  const line: TextLine = { width: 0, glyphs: [] }
  for (const { file, text } of splitIntoFontRuns(word, files)) {
    const font = openFont(file)
    // The others have larger letters at the same size.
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

/** Letters that stand together in one file are set together: marks find their places. What no file has is left out. */
function splitIntoFontRuns(word: string, files: FontFile[]): { file: FontFile; text: string }[] {
  const runs: { file: FontFile; text: string }[] = []
  for (const letter of word) {
    const code = letter.codePointAt(0)!
    const file = files.find(
      (file) =>
        file.codePointRanges.some(([first, last]) => code >= first && code <= last) &&
        openFont(file).hasGlyphForCodePoint(code),
    )
    const last = runs.at(-1)
    if (file && last?.file === file) last.text += letter
    else if (file) runs.push({ file, text: letter })
  }
  return runs
}

interface FontFile {
  path: string
  codePointRanges: [first: number, last: number][]
  /** Of a font that can take any. */
  weight?: number
}

/** All that the deck's own fonts have. */
export const latinOnlyPattern = /^[\n -\u00ff\u2010-\u2044€™]*$/

const deckFontFile = (font: keyof typeof fonts): FontFile => {
  const { file, weight } = fonts[font]
  return {
    path: `@fontsource/${file}/files/${file}-latin-${weight}-normal.woff`,
    codePointRanges: [[0, 0xffff]],
  }
}

/** Japan writes some characters in a way of its own; its other letters tell that a text is from there. */
const fallbackFontFiles = (text: string, weight: number): FontFile[] => {
  const han = /[\u3040-\u30ff]/.test(text) ? 'noto-sans-jp' : 'noto-sans-sc'
  return ['noto-sans', 'noto-sans-thai', han, 'noto-sans-kr'].flatMap((name) => fontFilesOf(name, weight))
}

function fontFilesOf(name: string, weight: number): FontFile[] {
  const parts: Record<string, string> = require(`@fontsource-variable/${name}/unicode.json`)
  return Object.entries(parts).map(([part, ranges]) => ({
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
  const known = fontCache.get(key)
  if (known) return known
  const font = create(readFileSync(require.resolve(path))) as Font
  const shown = weight ? font.getVariation({ wght: weight }) : font
  fontCache.set(key, shown)
  return shown
}
