/*
 * Builds complete HTML pages with inline styles from a product's content: one shows the whole
 * report, the other a single source cited by it. Both put together a body and pass it to
 * `htmlPage`, which adds the head, the styles and the language. The report goes through Markdown
 * and `marked`, while the source page is assembled by hand and knows just one Markdown mark, bold.
 */
import { marked } from 'marked'
import type { ProductContent } from './Product'
import { removeSlideOutline, writeReport } from './writeReport'

/**
 * Writes a character as its numeric reference, so `<` becomes `&#60;`. A single pass keeps the new
 * `&` from being escaped again. Single quotes stay as they are, so attributes need double quotes.
 */
const escapeHtml = (text: string) => text.replace(/[&<>"]/g, (char) => `&#${char.charCodeAt(0)};`)

/** The page for reading a report in a browser. */
export function reportToHtml(content: ProductContent): string {
  // The report embeds the video like an image, which browsers can't show. Link to it instead.
  const text = removeSlideOutline(writeReport(content)).replace(
    /!\[.*?\]\((\S+)\.mp4 "(.*?)"\)/,
    '[$2]($1.mp4)',
  )
  const { title, language } = content.product
  const cover = `<img class="cover" src="${escapeHtml(content.coverImage.url)}" alt="">`
  // Before parsing, `<` is replaced so that tags in the text show up as text. `>` has to stay,
  // because it starts a quote in Markdown.
  const body = `${cover}<h1>${escapeHtml(title)}</h1>${marked.parse(text.replaceAll('<', '&lt;'))}`
  return htmlPage(title, body, language)
}

/** The page of a source that a report cites. Returns undefined if the report has no source with this number. */
export function citedSourceToHtml(content: ProductContent, number: number): string | undefined {
  const source = content.sources[number - 1]
  if (!source) return undefined
  const { title, site, quote } = source
  // Source and section share a position, so there must be at least as many sections as sources.
  const section = content.sections[number - 1]!
  // Escaping comes first: it leaves `**` alone, and the `<strong>` tags added afterwards remain
  // tags.
  const text = section.text
    .split('\n\n')
    .map((paragraph) => `<p>${escapeHtml(paragraph).replace(/\*\*(.+?)\*\*/g, '<strong>$1</strong>')}</p>`)
  const picture = `<img src="${escapeHtml(section.picture.url)}" alt="">`
  return htmlPage(
    title,
    `<p class="site">${site}</p><h1>${title}</h1>${picture}<blockquote>${quote}</blockquote>${text.join('')}`,
    content.product.language,
  )
}

const htmlPage = (title: string, body: string, language = 'en') => `<!DOCTYPE html>
<html lang="${language}">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${escapeHtml(title)}</title>
<style>
body{max-width:42rem;margin:0 auto;padding:1.5rem 1.25rem 4rem;background:#fbf8f3;color:#1d2130;font:1.08rem/1.65 Georgia,"Noto Serif",serif}
h1{margin:.3em 0 .6em;font-size:2.1rem;line-height:1.15}h2{margin:2em 0 .5em;font-size:1.35rem}
img{width:100%;border-radius:12px}.cover{margin-bottom:1rem}a{color:#b3412a}
blockquote{margin:1.6em 0;padding-left:1em;border-left:4px solid #e8573a;font-size:1.2em;font-style:italic}
.site{margin:0;color:#b3412a;font:600 .8rem system-ui;letter-spacing:.08em;text-transform:uppercase}
table{display:block;overflow-x:auto;border-collapse:collapse;font:.92rem/1.4 system-ui}th,td{padding:.6em .8em;border-bottom:1px solid #ddd6ca;text-align:left}
</style>
<body>${body}`
