import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import PDFDocument from 'pdfkit'
import { latinOnlyPattern, layoutText } from './layoutText'
import { fonts, lineHeightOf, type Slide, type TextBox } from './Slide'

const require = createRequire(import.meta.url)

export const readFontFile = (file: string, weight: number, kind: 'woff' | 'woff2') =>
  readFileSync(require.resolve(`@fontsource/${file}/files/${file}-latin-${weight}-normal.${kind}`))

export async function deckToPdf(
  title: string,
  slides: Slide[],
  readPicture: (url: string) => Promise<Uint8Array>,
): Promise<Buffer> {
  const pdf = new PDFDocument({
    autoFirstPage: false,
    size: [1280, 720],
    margin: 0,
    info: { Title: title, Author: 'Zorvi' },
  })
  const chunks: Buffer[] = []
  pdf.on('data', (chunk: Buffer) => chunks.push(chunk))
  const isDone = new Promise((resolve) => pdf.on('end', resolve))
  for (const [name, { file, weight }] of Object.entries(fonts)) {
    pdf.registerFont(name, readFontFile(file, weight, 'woff'))
  }
  for (const { background, elements } of slides) {
    pdf.addPage()
    pdf.rect(0, 0, 1280, 720).fill(background)
    for (const piece of elements) {
      if (piece.kind === 'words') {
        if (latinOnlyPattern.test(piece.text)) drawLatinText(pdf, piece)
        else drawTextAsOutlines(pdf, piece)
        continue
      }
      const { x, y, w, h, radius = 0 } = piece
      pdf.save()
      if (piece.kind === 'box') {
        pdf
          .fillOpacity(piece.opacity ?? 1)
          .roundedRect(x, y, w, h, Math.min(radius, w / 2, h / 2))
          .fill(piece.fill)
      } else {
        pdf.roundedRect(x, y, w, h, radius).clip()
        const picture = Buffer.from(await readPicture(piece.url))
        pdf.image(picture, x, y, { cover: [w, h], align: 'center', valign: 'center' })
      }
      pdf.restore()
    }
  }
  pdf.end()
  await isDone
  return Buffer.concat(chunks)
}

/** As a browser does: what a line is higher than its letters lies half above and half below them. */
function drawLatinText(pdf: PDFKit.PDFDocument, words: TextBox): void {
  const { x, y, w, text, size, color, font = 'sans', align = 'left' } = words
  pdf.font(font).fontSize(size).fillColor(color)
  const lineGap = size * lineHeightOf(words) - pdf.currentLineHeight(true)
  pdf.text(text, x, y + lineGap / 2, { width: w + 1, height: 720 - y, lineGap, align })
}

/** Partly in other fonts. The letters become part of the drawing. */
function drawTextAsOutlines(pdf: PDFKit.PDFDocument, words: TextBox): void {
  const { x, y, w, text, size, color, font = 'sans', align = 'left' } = words
  const leading = size * lineHeightOf(words)
  for (const [index, line] of layoutText(text, w, size, font).entries()) {
    const free = { left: 0, center: (w - line.width) / 2, right: w - line.width }[align]
    // The middle of capital letters lies in the middle of the line.
    const ground = y + leading * (index + 0.5) + size * 0.36
    for (const { svgPath, scale, ...place } of line.glyphs) {
      if (!svgPath) continue
      pdf.save().translate(x + free + place.x, ground - place.y)
      pdf.scale(scale, -scale).path(svgPath).fill(color).restore()
    }
  }
}
