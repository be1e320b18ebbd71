/*
 * Draws a deck into a PDF with one page per slide and returns the bytes. Elements are painted in
 * list order with the coordinates of the slide. Text that matches the Latin pattern is written
 * with embedded fonts, and other text is drawn as glyph outlines. Images are fetched one at a time
 * through the callback, and a failing one rejects the whole result.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import PDFDocument from 'pdfkit'
import { latin1Pattern, layoutText } from './layoutText'
import { fonts, lineHeightOf, type Slide, type TextBox } from './Slide'

/**
 * ES modules have no require of their own, and its resolve function finds the font files wherever
 * the packages are installed.
 */
const require = createRequire(import.meta.url)

export const readLatinFont = (file: string, weight: number, kind: 'woff' | 'woff2') =>
  readFileSync(require.resolve(`@fontsource/${file}/files/${file}-latin-${weight}-normal.${kind}`))

export async function deckToPdf(
  title: string,
  slides: Slide[],
  readImage: (url: string) => Promise<Uint8Array>,
): Promise<Buffer> {
  // Each slide adds its own page, so an automatic first page would leave a blank one at the start.
  const pdf = new PDFDocument({
    autoFirstPage: false,
    size: [1280, 720],
    margin: 0,
    info: { Title: title, Author: 'Zorvi' },
  })
  const chunks: Buffer[] = []
  pdf.on('data', (chunk: Buffer) => chunks.push(chunk))
  const ended = new Promise((resolve) => pdf.on('end', resolve))
  // Registers the fonts under the keys serif, sans and bold, so that a text box's font can be
  // passed to PDFKit as it is.
  for (const [name, { file, weight }] of Object.entries(fonts)) {
    pdf.registerFont(name, readLatinFont(file, weight, 'woff'))
  }
  for (const { background, elements } of slides) {
    pdf.addPage()
    pdf.rect(0, 0, 1280, 720).fill(background)
    for (const element of elements) {
      if (element.kind === 'words') {
        if (latin1Pattern.test(element.text)) drawLatinText(pdf, element)
        else drawTextAsOutlines(pdf, element)
        continue
      }
      const { x, y, w, h, radius = 0 } = element
      // Opacity and clipping stay in force until the state is restored, and would otherwise affect
      // the elements that follow.
      pdf.save()
      if (element.kind === 'box') {
        // The radius is limited to half of the shorter side. A bar that is 10 wide and 44 high
        // with a radius of 22 gets 5.
        pdf
          .fillOpacity(element.opacity ?? 1)
          .roundedRect(x, y, w, h, Math.min(radius, w / 2, h / 2))
          .fill(element.fill)
      } else {
        // The clip has to come before the image, because covering the area can make the image
        // larger than its frame.
        pdf.roundedRect(x, y, w, h, radius).clip()
        const image = Buffer.from(await readImage(element.url))
        pdf.image(image, x, y, { cover: [w, h], align: 'center', valign: 'center' })
      }
      pdf.restore()
    }
  }
  // The end event only comes after this call, so waiting for it earlier would never finish.
  pdf.end()
  await ended
  return Buffer.concat(chunks)
}

/** Centers the text vertically within its line height, like browsers do. */
function drawLatinText(pdf: PDFKit.PDFDocument, textBox: TextBox): void {
  // The line gap is what the wanted line height adds to the font's own, and half of it goes above
  // the first line. With size 20, leading 1.4 and a natural height of 26, the gap is 2 and the
  // text starts 1 lower. The fixed height makes PDFKit drop lines below the slide instead of
  // continuing on a new page.
  const { x, y, w, text, size, color, font = 'sans', align = 'left' } = textBox
  pdf.font(font).fontSize(size).fillColor(color)
  const lineGap = size * lineHeightOf(textBox) - pdf.currentLineHeight(true)
  pdf.text(text, x, y + lineGap / 2, { width: w + 1, height: 720 - y, lineGap, align })
}

/** Draws the glyphs as paths, for text that needs fallback fonts. */
function drawTextAsOutlines(pdf: PDFKit.PDFDocument, textBox: TextBox): void {
  const { x, y, w, text, size, color, font = 'sans', align = 'left' } = textBox
  // With size 20 and leading 1.45, a line is 29 high and the first baseline is at y + 14.5 + 7.2.
  const lineHeight = size * lineHeightOf(textBox)
  for (const [index, line] of layoutText(text, w, size, font).entries()) {
    const offset = { left: 0, center: (w - line.width) / 2, right: w - line.width }[align]
    // Centers capital letters vertically in the line.
    const baseline = y + lineHeight * (index + 0.5) + size * 0.36
    for (const { svgPath, scale, ...position } of line.glyphs) {
      // Some glyphs, such as spaces, have nothing to draw.
      if (!svgPath) continue
      pdf.save().translate(x + offset + position.x, baseline - position.y)
      // Font outlines have their y axis pointing up, but the page's points down, so the vertical
      // scale is negative.
      pdf.scale(scale, -scale).path(svgPath).fill(color).restore()
    }
  }
}
