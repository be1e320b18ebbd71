import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { create, type Font } from 'fontkit'
import { fonts } from './Slide'

const require = createRequire(import.meta.url)

/** A letter as an SVG path in units of its font, which count upwards. */
interface Letter {
  outline: string
  x: number
  y: number
  scale: number
}

export interface Line {
  width: number
  letters: Letter[]
}

/**
 * Sets a text in any of the world's larger scripts, in lines no wider than `width`. Words that the deck's own font lacks
 * are set in others, which come in hundreds of small files: only those are opened that the text needs.
 */
export function setLines(text: string, width: number, size: number, font: keyof typeof fonts): Line[] {
  const others = otherFiles(text, font === 'sans' ? 400 : 700)
  // Words of one language stay in one font.
  const own = /(?![ -\u00ff])\p{Script=Latin}/u.test(text) ? others : [ownFile(font)]
  const lines: Line[] = []
  for (const paragraph of text.split('\n')) {
    let line: Line = { width: 0, letters: [] }
    lines.push(line)
    for (const word of wordsIn(paragraph)) {
      const { letters, width: wordWidth } = setWord(word, isLatin.test(word) ? own : others, size)
      if (line.width > 0 && line.width + wordWidth > width) {
        line = { width: 0, letters: [] }
        lines.push(line)
        if (!word.trim()) continue
      }
      for (const letter of letters) line.letters.push({ ...letter, x: letter.x + line.width })
      line.width += wordWidth
    }
  }
  return lines
}

/** Where a line may end. No line begins with a closing mark or ends with an opening one. */
export function wordsIn(text: string): string[] {
  const words: string[] = []
  for (const { segment } of new Intl.Segmenter(undefined, { granularity: 'word' }).segment(text)) {
    const last = words.at(-1)
    if (last && (/^[\p{Pe}\p{Pf}\p{Po}\p{Pd}]/u.test(segment) || /[\p{Ps}\p{Pi}]$/u.test(last))) {
      words[words.length - 1] = last + segment
    } else words.push(segment)
  }
  return words
}

function setWord(word: string, files: FontFile[], size: number): Line {
  const line: Line = { width: 0, letters: [] }
  for (const { file, text } of runsIn(word, files)) {
    const font = open(file)
    // The others have larger letters at the same size.
    const scale = (size * (file.weight ? 0.92 : 1)) / font.unitsPerEm
    const { glyphs, positions } = font.layout(text)
    for (const [index, { path }] of glyphs.entries()) {
      const { xAdvance, xOffset, yOffset } = positions[index]!
      line.letters.push({
        outline: path.toSVG(),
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
function runsIn(word: string, files: FontFile[]): { file: FontFile; text: string }[] {
  const runs: { file: FontFile; text: string }[] = []
  for (const letter of word) {
    const code = letter.codePointAt(0)!
    const file = files.find(
      (file) =>
        file.ranges.some(([first, last]) => code >= first && code <= last) &&
        open(file).hasGlyphForCodePoint(code),
    )
    const last = runs.at(-1)
    if (file && last?.file === file) last.text += letter
    else if (file) runs.push({ file, text: letter })
  }
  return runs
}

interface FontFile {
  path: string
  ranges: [first: number, last: number][]
  /** Of a font that can take any. */
  weight?: number
}

/** All that the deck's own fonts have. */
export const isLatin = /^[\n -\u00ff\u2010-\u2044€™]*$/

const ownFile = (font: keyof typeof fonts): FontFile => {
  const { file, weight } = fonts[font]
  return { path: `@fontsource/${file}/files/${file}-latin-${weight}-normal.woff`, ranges: [[0, 0xffff]] }
}

/** Japan writes some characters in a way of its own; its other letters tell that a text is from there. */
const otherFiles = (text: string, weight: number): FontFile[] => {
  const han = /[\u3040-\u30ff]/.test(text) ? 'noto-sans-jp' : 'noto-sans-sc'
  return ['noto-sans', 'noto-sans-thai', han, 'noto-sans-kr'].flatMap((name) => filesOf(name, weight))
}

function filesOf(name: string, weight: number): FontFile[] {
  const parts: Record<string, string> = require(`@fontsource-variable/${name}/unicode.json`)
  return Object.entries(parts).map(([part, ranges]) => ({
    path: `@fontsource-variable/${name}/files/${name}-${part.replace(/[[\]]/g, '')}-wght-normal.woff2`,
    ranges: ranges.split(',').map((range) => {
      const [first, last = first] = range.replace('U+', '').split('-')
      return [Number.parseInt(first!, 16), Number.parseInt(last!, 16)]
    }),
    weight,
  }))
}

const opened = new Map<string, Font>()

function open({ path, weight }: FontFile): Font {
  const key = `${path} ${weight}`
  const known = opened.get(key)
  if (known) return known
  const font = create(readFileSync(require.resolve(path))) as Font
  const shown = weight ? font.getVariation({ wght: weight }) : font
  opened.set(key, shown)
  return shown
}
