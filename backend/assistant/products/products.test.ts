/*
 * Checks products from a title to the finished report, deck, PDF, picture or lines of text. Two
 * small helpers build the input, and the tests share no state: those that need a `Store` make
 * their own. Tests that render get a minute.
 */
import { expect, test } from 'vitest'
import { createApp } from '../../createApp'
import { Store } from '../../Store'
import { deckToHtml } from './deckToHtml'
import { designDeck } from './designDeck'
import { layoutText } from './layoutText'
import { type Product, ProductContent } from './Product'
import { ProductStore } from './ProductStore'
import { subjects } from './subjects'
import { writeReport } from './writeReport'

const product = (title: string, id = 'a'): Product => ({ id, title, kind: 'slides', madeAt: 0 })
const contentFor = (title: string, id?: string) => new ProductContent(product(title, id), 'http://here')

test('writes a different report for each subject, with images, a video, a table and sources', () => {
  const reports = [
    'Night trains',
    'Coffee',
    'Our garden',
    'A marathon',
    'Solar power',
    'Saving',
    'A birthday',
    'Why?',
  ].map((title) => writeReport(contentFor(title)))
  // The set drops equal texts, so the eight titles must give eight different reports. Adding a
  // subject means adding a title above.
  expect(new Set(reports).size).toBe(subjects.length)
  for (const report of reports) {
    expect(report.match(/^## /gm)!.length).toBeGreaterThan(7)
    expect(report.match(/!\[.+?\]\(\S+\.jpg ".+?"\)/g)).toHaveLength(4)
    expect(report).toMatch(/!\[.+?\]\(\S+\.mp4 ".+?"\)/)
    expect(report).toMatch(/^\| --- /m)
    expect(report).toMatch(/^> \[.+?\]\(http:\/\/here\/files\/assistant\/sources\/a\/1\)/m)
  }
  expect(writeReport(contentFor('Coffee'))).not.toBe(writeReport(contentFor('Coffee', 'b')))
})

test('escapes HTML in the title of slides', () => {
  const slides = designDeck(contentFor('<script>alert("1")</script>'))
  expect(deckToHtml(slides, 'http://here', '</title><script>')).not.toMatch(/<script>alert|<\/title><script>/)
})

test('renders a deck as a PDF with ten pages, and a scene as a JPEG', async () => {
  const products = new ProductStore(new Store())
  const pdf = (await products.renderPdf(product('Nachtzüge in 夜'))).toString('latin1')
  expect(pdf).toMatch(/^%PDF-/)
  // The `\b` keeps `/Type /Pages`, the parent of the pages, from being counted.
  expect(pdf.match(/\/Type \/Page\b/g)).toHaveLength(10)
  expect((await products.renderImage('coast', 'x'))!.subarray(0, 2)).toEqual(Buffer.from([0xff, 0xd8]))
  // Plain objects inherit `constructor`, which must not pass for a scene. The result is
  // `undefined` itself, not a promise.
  expect(products.renderImage('constructor', 'x')).toBeUndefined()
}, 60_000)

test('serves the cover of a product with a very long title', async () => {
  const app = createApp(new Store(), { skipsDelays: true })
  const cast = { people: 4, things: ['polar-bear', 'tropical-fish', 'flying-saucer'] }
  // The bear is one emoji made of several code points, so shortening this title may cut through
  // it.
  const content = new ProductContent({ ...product('🐻‍❄️ with us '.repeat(20)), kind: 'picture', cast }, '')
  expect((await app.inject(content.coverImage.url)).statusCode).toBe(200)
  await app.close()
}, 60_000)

test('breaks lines in Japanese text before the bracket, and has glyphs for Korean, Vietnamese and Russian', () => {
  const widths = (text: string, width: number) =>
    layoutText(text, width, 100, 'serif').map(({ glyphs, width }) => [glyphs.length, Math.round(width)])
  // Each character is 92 wide (100 × 0.92). Five would fit into 480, but the bracket stays with
  // the word after it: 368 + 368 is too wide, so the line ends after four.
  expect(widths('寝台列車（夜行）', 480)).toEqual([
    [4, 368],
    [4, 368],
  ])
  expect(widths('야간 열차', 1000)[0]![0]).toBe(5)
  expect(widths('Hà Nội', 1000)[0]![0]).toBe(6)
  // Four letters and a space: the emoji has no glyph in these fonts and is dropped.
  expect(layoutText('Ночь 🚂', 1000, 100, 'sans')[0]!.glyphs).toHaveLength(5)
})
