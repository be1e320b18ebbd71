import { firstLetters } from '../../../src/core/format/letters'
import { languageOf } from '../languages/speech'
import { chanceOf, oneOf } from '../pictures/chance'
import { firstSentences } from './firstSentences'
import type { Material } from './Product'
import type { Box, Image, Slide, Words } from './Slide'
import { wordsIn } from './setLines'

interface Style {
  paper: string
  ink: string
  soft: string
  night: string
  accent: string
  second: string
}

const styles: Style[] = [
  {
    paper: '#f6f0e6',
    ink: '#1b2138',
    soft: '#6a6f82',
    night: '#161b36',
    accent: '#e8573a',
    second: '#7b86f2',
  },
  {
    paper: '#eef2ee',
    ink: '#12312d',
    soft: '#5f7a73',
    night: '#0f2f2b',
    accent: '#b8671b',
    second: '#5fa88f',
  },
  {
    paper: '#f5eef3',
    ink: '#2b1734',
    soft: '#7c6a85',
    night: '#24122e',
    accent: '#c9408f',
    second: '#f2a65a',
  },
  {
    paper: '#edf1f7',
    ink: '#0f2747',
    soft: '#62748f',
    night: '#0c2140',
    accent: '#2f6fed',
    second: '#ff8a66',
  },
]

const words = (
  x: number,
  y: number,
  w: number,
  size: number,
  text: string,
  color: string,
  more = {},
): Words => ({
  ...{ kind: 'words', x, y, w, size, text: text.replaceAll('*', ''), color },
  ...more,
})
const box = (x: number, y: number, w: number, h: number, fill: string, more = {}): Box => ({
  ...{ kind: 'box', x, y, w, h, fill },
  ...more,
})
const image = (x: number, y: number, w: number, h: number, url: string, radius = 0): Image => ({
  ...{ kind: 'image', x, y, w, h, url, radius },
})
const serif = { font: 'serif' }
const bold = { font: 'bold' }
const heading = { ...serif, isHeading: true }

/** Ten pages that tell one story. */
export function designDeck(material: Material): Slide[] {
  const { product, subject, lead, findings, sections, sources, cover } = material
  const style = oneOf(styles, chanceOf(product.id))
  const { paper, ink, soft, night, accent, second } = style
  const [first, other, third] = sections as [Section, Section, Section]
  const [quote] = sources as [Material['sources'][number]]

  /** What stands on each page but the first: where we are. */
  const footer = (page: number, color = soft): Words[] => [
    words(80, 662, 700, 15, cut(product.title, 60), color),
    words(1100, 662, 100, 15, `${page} / 10`, color, { align: 'right' }),
  ]
  const size = titleSize(product.title)
  const idea = firstSentences(lead, 2)
  const long = Math.max(...subject.shares.answers.map(([, part]) => part))
  const columns = subject.options.head.length
  const wide = (1120 - 260) / (columns - 1)

  return [
    {
      ground: night,
      pieces: [
        image(560, 0, 720, 720, cover.url),
        box(0, 0, 640, 720, night),
        box(80, 92, 56, 6, accent),
        words(80, 124, 480, 18, material.say('kicker'), second, bold),
        words(80, 196, 520, size, cut(product.title, 90), '#ffffff', {
          ...heading,
          // People write about things in other languages, too, and words are divided as their own does.
          language: languageOf(product.title, product.language),
        }),
        words(
          80,
          610,
          460,
          20,
          material.say('madeBy', { date: dateOf(product.madeAt, product.language) }),
          '#ffffff',
          { leading: 1.4 },
        ),
      ],
    },
    {
      ground: accent,
      pieces: [
        words(80, 70, 300, 18, material.say('theIdea'), '#ffffff', bold),
        words(80, 190, 1090, widthOf(idea) > 150 ? 50 : 62, idea, '#ffffff', { ...heading, leading: 1.22 }),
        ...footer(2, '#ffffff'),
      ],
    },
    {
      ground: paper,
      pieces: [
        words(80, 70, 1000, 52, material.say('found'), ink, heading),
        ...findings.slice(0, 4).flatMap((finding, i) => {
          const [x, y] = [80 + (i % 2) * 572, 178 + Math.floor(i / 2) * 232]
          return [
            box(x, y, 548, 208, '#ffffff', { radius: 20 }),
            words(x + 32, y + 24, 80, 58, String(i + 1), i % 2 ? second : accent, serif),
            words(x + 112, y + 34, 408, 26, finding, ink, { leading: 1.38 }),
          ]
        }),
        ...footer(3),
      ],
    },
    beside(first, 4, 'left'),
    {
      ground: night,
      pieces: [
        words(80, 70, 1100, 52, subject.shares.question, '#ffffff', heading),
        ...subject.shares.answers.flatMap(([answer, part], i) => {
          const y = 196 + i * 108
          return [
            words(80, y - 2, 310, 30, answer, '#ffffff', { leading: 1.3 }),
            box(400, y - 4, 660, 44, '#ffffff', { radius: 22, opacity: 0.08 }),
            box(400, y - 4, (660 * part) / long, 44, i ? second : accent, { radius: 22, grows: true }),
            words(1080, y - 10, 120, 44, material.percent(part), '#ffffff', {
              ...serif,
              align: 'right',
            }),
          ]
        }),
        ...footer(5, '#ffffff'),
      ],
    },
    {
      ground: paper,
      pieces: [
        words(80, 70, 1000, 52, material.say('ways'), ink, heading),
        ...subject.options.head.map((name, i) =>
          words(i ? 340 + (i - 1) * wide : 80, 186, wide - 24, 17, name.toUpperCase(), soft, bold),
        ),
        ...subject.options.rows.flatMap((row, i) => {
          const y = 226 + i * 102
          return [
            box(60, y, 1160, 90, i === bestOf(subject.options.rows) ? '#ffffff' : paper, { radius: 16 }),
            ...row.map((cell, column) =>
              column
                ? words(340 + (column - 1) * wide, y + 14, wide - 20, 23, asciiStars(cell), ink, {
                    leading: 1.28,
                  })
                : words(80, y + 14, 240, 25, cell, accent, { ...bold, leading: 1.2 }),
            ),
          ]
        }),
        ...footer(6),
      ],
    },
    beside(other, 7, 'right'),
    {
      ground: night,
      pieces: [
        image(0, 0, 1280, 720, third.picture.url),
        box(0, 0, 1280, 720, night, { opacity: 0.72 }),
        words(80, 96, 200, 160, '“', accent, { ...serif, leading: 1 }),
        words(80, 224, 1080, 52, quote.quote, '#ffffff', { ...heading, leading: 1.24 }),
        words(80, 560, 900, 22, `${quote.title}, ${quote.site}`, '#ffffff'),
        ...footer(8, '#ffffff'),
      ],
    },
    {
      ground: paper,
      pieces: [
        words(80, 70, 1000, 52, material.say('next'), ink, heading),
        box(80, 268, 1120, 4, soft, { opacity: 0.35 }),
        ...subject.steps.flatMap(([when, what], i) => {
          const x = 80 + i * 286
          return [
            box(x, 256, 28, 28, i ? second : accent, { radius: 14 }),
            words(x, 322, 262, 30, when, ink, { ...serif, leading: 1.2 }),
            words(x, 404, 256, 26, what, soft, { leading: 1.4 }),
          ]
        }),
        ...footer(9),
      ],
    },
    {
      ground: accent,
      pieces: [
        image(760, 0, 520, 720, sections[3]?.picture.url ?? cover.url),
        words(80, 150, 620, 92, material.say('shallWe'), '#ffffff', heading),
        words(80, 290, 580, 28, material.say('sayYes'), '#ffffff', {
          leading: 1.45,
        }),
        words(80, 500, 600, 16, material.say('sources').toUpperCase(), '#ffffff', bold),
        words(80, 530, 600, 18, sources.map(({ title, site }) => `${title}, ${site}`).join('\n'), '#ffffff', {
          leading: 1.5,
        }),
      ],
    },
  ]

  function beside({ heading: title, text, picture }: Section, page: number, side: 'left' | 'right'): Slide {
    const isLeft = side === 'left'
    const x = isLeft ? 640 : 80
    return {
      ground: paper,
      pieces: [
        image(isLeft ? 0 : 720, 0, 560, 720, picture.url),
        words(x, 110, 560, 52, title, ink, heading),
        box(x, 196, 56, 6, accent),
        words(x, 236, 550, 28, firstSentences(text, 3), ink, { leading: 1.48 }),
        words(x, 584, 540, 19, picture.caption, soft),
        words(x, 662, 460, 15, `${page} / 10`, soft),
      ],
    }
  }
}

type Section = Material['sections'][number]

function cut(text: string, length: number): string {
  const first = firstLetters(text, length)
  return first === text ? text : `${first.trimEnd()}…`
}

/** The longer the title, the smaller its letters; the longest word has to fit as well. */
function titleSize(title: string): number {
  const length = widthOf(title)
  const longest = Math.max(...wordsIn(title).map(widthOf))
  return Math.min(length < 24 ? 92 : length < 48 ? 72 : 54, Math.max(34, Math.floor(900 / longest)))
}

/** In letters. The signs of the Far East are twice as wide. */
const widthOf = (text: string) =>
  text.trim().replace(/[\u1100-\u11ff\u2e80-\ud7ff\uff00-\uff60]/g, 'MM').length

const dateOf = (time: number, language = 'en') =>
  new Date(time).toLocaleDateString(language, {
    day: 'numeric',
    month: 'long',
    year: 'numeric',
    calendar: 'gregory',
  })

/** The row with the most stars. */
function bestOf(rows: string[][]): number {
  const stars = rows.map((row) => row.join('').split('★').length)
  return stars.indexOf(Math.max(...stars))
}

/** The font of the slides has no stars. */
const asciiStars = (cell: string) => cell.replace(/[★☆]+/, (stars) => `${stars.split('★').length - 1} / 5`)
