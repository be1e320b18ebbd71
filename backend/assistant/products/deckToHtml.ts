/*
 * Renders a whole deck as one scrollable HTML page. deckToHtml writes the shared head, fonts and
 * animation script once, and renderSlide adds a section for each slide with its elements at fixed
 * pixel positions. The positions work because each section is the positioned ancestor of its own
 * elements. The deck needs at least one slide, since the page takes its background from the first.
 */
import { fonts, lineHeightOf, type Slide } from './Slide'

/**
 * Covers double quotes as well, so that the result fits both between tags and inside the src
 * attribute.
 */
const escapeHtml = (text: string) => text.replace(/[&<>"]/g, (char) => `&#${char.charCodeAt(0)};`)

/** Renders slides below each other in one document. The app gets a separate document for each slide. */
export function deckToHtml(slides: Slide[], origin: string, title: string, language = 'en'): string {
  // Sans and bold share a family and differ in weight, so the weight is part of the file name:
  // dm-sans-400 and dm-sans-700.
  const faces = Object.values(fonts).map(
    ({ family, weight, file }) =>
      `@font-face{font-family:"${family}";font-weight:${weight};font-display:swap;src:url("${origin}/files/assistant/fonts/${file}-${weight}.woff2") format("woff2")}`,
  )
  return `<!DOCTYPE html>
<html lang="${language}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=1280">
<title>${escapeHtml(title)}</title>
<style>
${faces.join('\n')}
*{margin:0;box-sizing:border-box}
body{display:grid;gap:24px;justify-content:center;background:${slides[0]!.background};-webkit-font-smoothing:antialiased}
section{position:relative;width:1280px;height:720px;overflow:hidden}
h1,p,i,img{position:absolute}
h1,p{overflow-wrap:break-word;white-space:pre-line}
/* Only hyphenates very long words */
h1{hyphens:auto;hyphenate-limit-chars:20}
img{object-fit:cover}
</style>
</head>
<body>
${slides.map(renderSlide).join('\n')}
<script>
for (const bar of document.querySelectorAll('.grows')) {
  bar.animate([{ width: '0px' }, {}], { duration: 900, easing: 'cubic-bezier(.2,.9,.25,1)' })
}
</script>
</body>
</html>`
}

function renderSlide({ background, elements }: Slide): string {
  // Keeps the order of the elements, which is also their stacking order: a box after an image
  // covers it.
  const html = elements.map((element) => {
    const position = `left:${element.x}px;top:${element.y}px;width:${element.w}px`
    if (element.kind === 'words') {
      const { family, weight } = fonts[element.font ?? 'sans']
      const font = `font:${weight} ${element.size}px/${lineHeightOf(element)} '${family}',${element.font === 'serif' ? 'Georgia,serif' : 'system-ui,sans-serif'}`
      const tag = element.isHeading ? 'h1' : 'p'
      // Automatic hyphenation of headings follows the language of the element. Without this
      // attribute, a title in another language would be hyphenated by the rules of the deck's
      // language.
      const language = element.language ? ` lang="${element.language}"` : ''
      return `<${tag}${language} style="${position};color:${element.color};text-align:${element.align ?? 'left'};${font}">${escapeHtml(element.text)}</${tag}>`
    }
    const shape = `${position};height:${element.h}px;border-radius:${element.radius ?? 0}px`
    if (element.kind === 'image') return `<img src="${escapeHtml(element.url)}" alt="" style="${shape}">`
    // Boxes marked as growing only get a class here. Their final width is already in the style, so
    // they look right even if the script doesn't run.
    return `<i${element.grows ? ' class="grows"' : ''} style="${shape};background:${element.fill};opacity:${element.opacity ?? 1}"></i>`
  })
  return `<section style="background:${background}">\n${html.join('\n')}\n</section>`
}
