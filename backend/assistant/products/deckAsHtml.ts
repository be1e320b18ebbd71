/*
 * Turns one slide into a complete HTML page of 1280 × 720 px. Every piece becomes an absolutely
 * positioned element with inline styles, in the order of the list, so later pieces cover earlier
 * ones. The fonts are loaded from the given origin, and a small script animates the marked boxes.
 */
import { fonts, leadingOf, type Slide } from './Slide'

/**
 * Quotes are replaced too, because image addresses go through here into a double-quoted attribute.
 * An ampersand becomes &#38;.
 */
const asText = (text: string) => text.replace(/[&<>"]/g, (char) => `&#${char.charCodeAt(0)};`)

/** A document of its own, as the back end of the product sends each page. */
export function slideAsHtml(
  { ground, pieces }: Slide,
  origin: string,
  title: string,
  language = 'en',
): string {
  const faces = Object.values(fonts).map(
    ({ family, weight, file }) =>
      `@font-face{font-family:"${family}";font-weight:${weight};font-display:swap;src:url("${origin}/files/assistant/fonts/${file}-${weight}.woff2") format("woff2")}`,
  )
  const drawn = pieces.map((piece) => {
    // Text gets no height, unlike the other pieces: it grows downwards with its lines.
    const place = `left:${piece.x}px;top:${piece.y}px;width:${piece.w}px`
    if (piece.kind === 'words') {
      const { family, weight } = fonts[piece.font ?? 'sans']
      // The family is in single quotes because the style attribute itself is in double quotes.
      const type = `font:${weight} ${piece.size}px/${leadingOf(piece)} '${family}',${piece.font === 'serif' ? 'Georgia,serif' : 'system-ui,sans-serif'}`
      const tag = piece.isHeading ? 'h1' : 'p'
      return `<${tag} style="${place};color:${piece.color};text-align:${piece.align ?? 'left'};${type}">${asText(piece.text)}</${tag}>`
    }
    const shape = `${place};height:${piece.h}px;border-radius:${piece.radius ?? 0}px`
    if (piece.kind === 'image') return `<img src="${asText(piece.url)}" alt="" style="${shape}">`
    return `<i${piece.grows ? ' class="grows"' : ''} style="${shape};background:${piece.fill};opacity:${piece.opacity ?? 1}"></i>`
  })
  // The empty last keyframe of the animation stands for the element's own width, so a bar ends at
  // its inline size. The pre-line rule keeps the line breaks within a text.
  return `<!DOCTYPE html>
<html lang="${language}">
<head>
<meta charset="utf-8">
<title>${asText(title)}</title>
<style>
${faces.join('\n')}
*{margin:0;box-sizing:border-box}
body{position:relative;width:1280px;height:720px;overflow:hidden;background:${ground};-webkit-font-smoothing:antialiased}
h1,p,i,img{position:absolute}
h1,p{overflow-wrap:break-word;white-space:pre-line}
img{object-fit:cover}
</style>
</head>
<body>
${drawn.join('\n')}
<script>
for (const bar of document.querySelectorAll('.grows')) {
  bar.animate([{ width: '0px' }, {}], { duration: 900, easing: 'cubic-bezier(.2,.9,.25,1)' })
}
</script>
</body>
</html>`
}
