import { fonts, lineHeightOf, type Slide } from './Slide'

const escapeHtml = (text: string) => text.replace(/[&<>"]/g, (char) => `&#${char.charCodeAt(0)};`)

/** A document with these slides below each other; the back end of the product sends the app one for each. */
export function deckToHtml(slides: Slide[], origin: string, title: string, language = 'en'): string {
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
/* Only what is too long for a line of its own */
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
  const parts = elements.map((piece) => {
    const place = `left:${piece.x}px;top:${piece.y}px;width:${piece.w}px`
    if (piece.kind === 'words') {
      const { family, weight } = fonts[piece.font ?? 'sans']
      const type = `font:${weight} ${piece.size}px/${lineHeightOf(piece)} '${family}',${piece.font === 'serif' ? 'Georgia,serif' : 'system-ui,sans-serif'}`
      const tag = piece.isHeading ? 'h1' : 'p'
      const language = piece.language ? ` lang="${piece.language}"` : ''
      return `<${tag}${language} style="${place};color:${piece.color};text-align:${piece.align ?? 'left'};${type}">${escapeHtml(piece.text)}</${tag}>`
    }
    const shape = `${place};height:${piece.h}px;border-radius:${piece.radius ?? 0}px`
    if (piece.kind === 'image') return `<img src="${escapeHtml(piece.url)}" alt="" style="${shape}">`
    return `<i${piece.grows ? ' class="grows"' : ''} style="${shape};background:${piece.fill};opacity:${piece.opacity ?? 1}"></i>`
  })
  return `<section style="background:${background}">\n${parts.join('\n')}\n</section>`
}
