/*
 * Lays out the content of a product as ten slides of 1280 × 720 px, made of plain boxes, texts and
 * images that the HTML and PDF renderers can draw. designDeck picks a palette, derives the few
 * sizes that depend on the content, and then lists the slides in order with fixed coordinates.
 * Small factories build the elements, and sectionSlide is the template for the two slides that
 * pair a picture with text. Within a slide, the order of elements is the painting order, so
 * backgrounds come first.
 */
import { truncateGraphemes } from '../../../src/core/format/truncateGraphemes'
import { detectLanguage } from '../languages/detectLanguage'
import { pickRandom, seededRandom } from '../pictures/seededRandom'
import { firstSentences } from './firstSentences'
import { splitAtBreakOpportunities } from './layoutText'
import type { ProductContent } from './Product'
import type { Box, Image, Slide, TextBox } from './Slide'

/**
 * The accents are used both as slide backgrounds under white text and as text or bar colors on
 * light and dark slides, so a new palette has to stay legible in all of these roles.
 */
interface DeckColors {
  background: string
  foreground: string
  mutedText: string
  darkBackground: string
  accent: string
  secondAccent: string
}

const deckColors: DeckColors[] = [
  {
    background: '#f6f0e6',
    foreground: '#1b2138',
    mutedText: '#6a6f82',
    darkBackground: '#161b36',
    accent: '#e8573a',
    secondAccent: '#7b86f2',
  },
  {
    background: '#eef2ee',
    foreground: '#12312d',
    mutedText: '#5f7a73',
    darkBackground: '#0f2f2b',
    accent: '#b8671b',
    secondAccent: '#5fa88f',
  },
  {
    background: '#f5eef3',
    foreground: '#2b1734',
    mutedText: '#7c6a85',
    darkBackground: '#24122e',
    accent: '#c9408f',
    secondAccent: '#f2a65a',
  },
  {
    background: '#edf1f7',
    foreground: '#0f2747',
    mutedText: '#62748f',
    darkBackground: '#0c2140',
    accent: '#2f6fed',
    secondAccent: '#ff8a66',
  },
]

/**
 * Removes all asterisks, so emphasis such as **word** in the content appears as plain text.
 * Options are spread last and can override the values before them.
 */
const textBox = (
  x: number,
  y: number,
  w: number,
  size: number,
  text: string,
  color: string,
  options = {},
): TextBox => ({
  kind: 'words',
  x,
  y,
  w,
  size,
  text: text.replaceAll('*', ''),
  color,
  ...options,
})
const box = (x: number, y: number, w: number, h: number, fill: string, options = {}): Box => ({
  kind: 'box',
  x,
  y,
  w,
  h,
  fill,
  ...options,
})
const image = (x: number, y: number, w: number, h: number, url: string, radius = 0): Image => ({
  kind: 'image',
  x,
  y,
  w,
  h,
  url,
  radius,
})
const serif = { font: 'serif' }
const bold = { font: 'bold' }
/**
 * Becomes an h1 in HTML, which is the only element that gets hyphenated there. The PDF only uses
 * the font.
 */
const heading = { ...serif, isHeading: true }

/** Designs a deck of ten slides. */
export function designDeck(content: ProductContent): Slide[] {
  const { product, subject, leadText, findings, sections, sources, coverImage } = content
  // The seed is the product's id, so the palette depends on neither the title nor the content.
  const colors = pickRandom(deckColors, seededRandom(product.id))
  const { background, foreground, mutedText, darkBackground, accent, secondAccent } = colors
  // The layout needs three sections and one source, which the casts assume without a check. A
  // fourth section is optional: the last slide uses its picture, or else the cover image.
  const [firstSection, secondSection, thirdSection] = sections as [Section, Section, Section]
  const [firstSource] = sources as [ProductContent['sources'][number]]

  /** Title and page number. */
  const footer = (page: number, color = mutedText): TextBox[] => [
    textBox(80, 662, 700, 15, truncate(product.title, 60), color),
    textBox(1100, 662, 100, 15, `${page} / 10`, color, { align: 'right' }),
  ]
  // Measures the full title, although the cover shows at most 90 characters of it before the
  // ellipsis.
  const titleSize = fontSizeForTitle(product.title)
  // An idea wider than 150 letters is set in size 50 instead of 62 on the second slide.
  const idea = firstSentences(leadText, 2)
  // Bars are scaled to the largest answer, not to 100 percent, so the longest one fills its track
  // of 660 px. With answers of 50 and 25 percent, the bars are 660 and 330 px wide.
  const largestShare = Math.max(...subject.shares.answers.map(([, percent]) => percent))
  // The first column holds the names and takes 260 px, and the others share the remaining 860 px.
  // With four columns, each of the other three gets about 287 px. There have to be at least two
  // columns, because the width is divided by the number of columns after the first.
  const columns = subject.options.head.length
  const columnWidth = (1120 - 260) / (columns - 1)

  // Page numbers are written out on each slide and the total of 10 is fixed, so adding, removing
  // or moving a slide means updating them by hand. The first and last slides have no number.
  return [
    {
      background: darkBackground,
      elements: [
        image(560, 0, 720, 720, coverImage.url),
        box(0, 0, 640, 720, darkBackground),
        box(80, 92, 56, 6, accent),
        textBox(80, 124, 480, 18, content.translate('kicker'), secondAccent, bold),
        textBox(80, 196, 520, titleSize, truncate(product.title, 90), '#ffffff', {
          ...heading,
          // For hyphenation, because the title may be in another language than the deck.
          language: detectLanguage(product.title, product.language),
        }),
        textBox(
          80,
          610,
          460,
          20,
          content.translate('madeBy', { date: formatLongDate(product.madeAt, product.language) }),
          '#ffffff',
          { leading: 1.4 },
        ),
      ],
    },
    {
      background: accent,
      elements: [
        textBox(80, 70, 300, 18, content.translate('theIdea'), '#ffffff', bold),
        textBox(80, 190, 1090, textWidth(idea) > 150 ? 50 : 62, idea, '#ffffff', {
          ...heading,
          leading: 1.22,
        }),
        ...footer(2, '#ffffff'),
      ],
    },
    {
      background,
      elements: [
        textBox(80, 70, 1000, 52, content.translate('found'), foreground, heading),
        ...findings.slice(0, 4).flatMap((finding, i) => {
          // Fills a grid of two columns from left to right, with gaps of 24 px. The fourth finding
          // (i = 3) is at x = 80 + 572 = 652 and y = 178 + 232 = 410.
          const [x, y] = [80 + (i % 2) * 572, 178 + Math.floor(i / 2) * 232]
          return [
            box(x, y, 548, 208, '#ffffff', { radius: 20 }),
            textBox(x + 32, y + 24, 80, 58, String(i + 1), i % 2 ? secondAccent : accent, serif),
            textBox(x + 112, y + 34, 408, 26, finding, foreground, { leading: 1.38 }),
          ]
        }),
        ...footer(3),
      ],
    },
    sectionSlide(firstSection, 4, 'left'),
    {
      background: darkBackground,
      elements: [
        textBox(80, 70, 1100, 52, subject.shares.question, '#ffffff', heading),
        ...subject.shares.answers.flatMap(([answer, percent], i) => {
          // Each answer takes 108 px. The faint track is drawn first and the colored bar over it
          // at the same position, with the first answer in the main accent.
          const y = 196 + i * 108
          return [
            textBox(80, y - 2, 310, 30, answer, '#ffffff', { leading: 1.3 }),
            box(400, y - 4, 660, 44, '#ffffff', { radius: 22, opacity: 0.08 }),
            box(400, y - 4, (660 * percent) / largestShare, 44, i ? secondAccent : accent, {
              radius: 22,
              grows: true,
            }),
            textBox(1080, y - 10, 120, 44, content.formatPercent(percent), '#ffffff', {
              ...serif,
              align: 'right',
            }),
          ]
        }),
        ...footer(5, '#ffffff'),
      ],
    },
    {
      background,
      elements: [
        textBox(80, 70, 1000, 52, content.translate('ways'), foreground, heading),
        ...subject.options.head.map((name, i) =>
          textBox(
            i ? 340 + (i - 1) * columnWidth : 80,
            186,
            columnWidth - 24,
            17,
            name.toUpperCase(),
            mutedText,
            bold,
          ),
        ),
        ...subject.options.rows.flatMap((row, i) => {
          // Rows are 90 px high with 12 px between them. Only the row with the most stars stands
          // out in white, because the others have the color of the slide.
          const y = 226 + i * 102
          return [
            box(60, y, 1160, 90, i === rowWithMostStars(subject.options.rows) ? '#ffffff' : background, {
              radius: 16,
            }),
            ...row.map((cell, column) =>
              column
                ? textBox(
                    340 + (column - 1) * columnWidth,
                    y + 14,
                    columnWidth - 20,
                    23,
                    starsToNumber(cell),
                    foreground,
                    {
                      leading: 1.28,
                    },
                  )
                : textBox(80, y + 14, 240, 25, cell, accent, { ...bold, leading: 1.2 }),
            ),
          ]
        }),
        ...footer(6),
      ],
    },
    sectionSlide(secondSection, 7, 'right'),
    {
      background: darkBackground,
      elements: [
        image(0, 0, 1280, 720, thirdSection.picture.url),
        box(0, 0, 1280, 720, darkBackground, { opacity: 0.72 }),
        textBox(80, 96, 200, 160, '“', accent, { ...serif, leading: 1 }),
        textBox(80, 224, 1080, 52, firstSource.quote, '#ffffff', { ...heading, leading: 1.24 }),
        textBox(80, 560, 900, 22, `${firstSource.title}, ${firstSource.site}`, '#ffffff'),
        ...footer(8, '#ffffff'),
      ],
    },
    {
      background,
      elements: [
        textBox(80, 70, 1000, 52, content.translate('next'), foreground, heading),
        box(80, 268, 1120, 4, mutedText, { opacity: 0.35 }),
        ...subject.steps.flatMap(([when, what], i) => {
          // Four steps fill the width: the last starts at 80 + 3 × 286 = 938, and its 262 px end
          // at 1200 like the timeline. The dots are centered on the line, as both have their
          // middle at y = 270.
          const x = 80 + i * 286
          return [
            box(x, 256, 28, 28, i ? secondAccent : accent, { radius: 14 }),
            textBox(x, 322, 262, 30, when, foreground, { ...serif, leading: 1.2 }),
            textBox(x, 404, 256, 26, what, mutedText, { leading: 1.4 }),
          ]
        }),
        ...footer(9),
      ],
    },
    {
      background: accent,
      elements: [
        image(760, 0, 520, 720, sections[3]?.picture.url ?? coverImage.url),
        textBox(80, 150, 620, 92, content.translate('shallWe'), '#ffffff', heading),
        textBox(80, 290, 580, 28, content.translate('sayYes'), '#ffffff', {
          leading: 1.45,
        }),
        textBox(80, 500, 600, 16, content.translate('sources').toUpperCase(), '#ffffff', bold),
        textBox(
          80,
          530,
          600,
          18,
          sources.map(({ title, site }) => `${title}, ${site}`).join('\n'),
          '#ffffff',
          {
            leading: 1.5,
          },
        ),
      ],
    },
  ]

  // Uses the palette of the enclosing function. It is declared after the return statement, which
  // works because function declarations are hoisted.
  function sectionSlide(
    { heading: title, text, picture }: Section,
    page: number,
    side: 'left' | 'right',
  ): Slide {
    // The picture takes 560 px at one edge and the text the other side: from 640 if the picture is
    // on the left, from 80 if it is on the right. The page number follows the text column, because
    // the shared footer would run across the picture.
    const isLeft = side === 'left'
    const x = isLeft ? 640 : 80
    return {
      background,
      elements: [
        image(isLeft ? 0 : 720, 0, 560, 720, picture.url),
        textBox(x, 110, 560, 52, title, foreground, heading),
        box(x, 196, 56, 6, accent),
        textBox(x, 236, 550, 28, firstSentences(text, 3), foreground, { leading: 1.48 }),
        textBox(x, 584, 540, 19, picture.caption, mutedText),
        textBox(x, 662, 460, 15, `${page} / 10`, mutedText),
      ],
    }
  }
}

type Section = ProductContent['sections'][number]

function truncate(text: string, length: number): string {
  // Counts graphemes, so that an emoji or accented letter isn't cut in half. The ellipsis comes on
  // top of the length, and only if something was cut.
  const truncated = truncateGraphemes(text, length)
  return truncated === text ? text : `${truncated.trimEnd()}…`
}

/** Gets smaller for longer titles, and fits the longest word. */
function fontSizeForTitle(title: string): number {
  // The length sets the upper limit and the longest word can lower it, but not below 34. A title
  // of 30 letters allows 72: a longest word of 12 keeps that, since 900 / 12 = 75, while one of 15
  // brings it down to 60.
  const length = textWidth(title)
  const longestWord = Math.max(...splitAtBreakOpportunities(title).map(textWidth))
  return Math.min(length < 24 ? 92 : length < 48 ? 72 : 54, Math.max(34, Math.floor(900 / longestWord)))
}

/** Estimates the width, in Latin letters. CJK characters are twice as wide. */
const textWidth = (text: string) =>
  text.trim().replace(/[\u1100-\u11ff\u2e80-\ud7ff\uff00-\uff60]/g, 'MM').length

/**
 * The calendar is fixed because some locales, such as Thai, default to another one and would show
 * a different year. The day is that of the server's time zone.
 */
const formatLongDate = (time: number, language = 'en') =>
  new Date(time).toLocaleDateString(language, {
    day: 'numeric',
    month: 'long',
    year: 'numeric',
    calendar: 'gregory',
  })

/**
 * Splitting at the stars gives one part more than there are stars, which doesn't change the
 * comparison. Only filled stars count, over all cells of a row. The first row wins a tie, also if
 * no row has stars, and an empty table gives -1.
 */
function rowWithMostStars(rows: string[][]): number {
  const stars = rows.map((row) => row.join('').split('★').length)
  return stars.indexOf(Math.max(...stars))
}

/** Writes a rating as "4 / 5", because the font of the slides has no stars. */
const starsToNumber = (cell: string) => cell.replace(/[★☆]+/, (stars) => `${stars.split('★').length - 1} / 5`)
