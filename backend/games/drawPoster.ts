import { layoutText, type TextLine } from '../assistant/products/layoutText'

interface Player {
  name: string
  /** As an address with the picture in it; without one, their first letter has to do. */
  portrait: string | undefined
}

interface Poster {
  /** The same, of the whole game. */
  image: string
  title: string
  ending: string
  players: Player[]
}

export const posterWidth = 720
const posterHeight = 1560
const centerX = posterWidth / 2
const portraitRadius = 70
const maxPortraits = 6

/** What is left of a story when it is over: how it ended, and who was there. As SVG. */
export function drawPoster({ image, title, ending, players }: Poster): string {
  const titled = layoutText(title, 620, 84, 'serif')
  const below = 1380
  const titleTop = below - 40 - titled.length * 88
  const names = fitNamesOnOneLine(players.map(({ name }) => name))
  const faces = players.slice(0, maxPortraits)
  const step = Math.min(portraitRadius * 1.7, 560 / Math.max(1, faces.length))
  const first = centerX - (step * (faces.length - 1)) / 2
  return `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 ${posterWidth} ${posterHeight}">
<defs><linearGradient id="shade" x1="0" x2="0" y1="0" y2="1"><stop offset="0" stop-color="#020d26" stop-opacity=".45"/><stop offset=".2" stop-color="#020d26" stop-opacity="0"/><stop offset=".45" stop-color="#020d26" stop-opacity=".1"/><stop offset=".72" stop-color="#020d26" stop-opacity=".88"/><stop offset="1" stop-color="#020d26"/></linearGradient><clipPath id="face"><circle r="${portraitRadius}"/></clipPath></defs>
<image xlink:href="${image}" width="${posterWidth}" height="${posterHeight}" preserveAspectRatio="xMidYMid slice"/>
<rect width="${posterWidth}" height="${posterHeight}" fill="url(#shade)"/>
${faces.map((player, index) => drawPortrait(player, first + index * step, titleTop - 190)).join('')}
${drawLines(names, titleTop - 70, 32, '#dcdcf4')}
${drawLines(titled, titleTop, 88, '#ffffff')}
${drawLines(layoutText(ending, 620, 38, 'sans'), below, 50, '#ffd98c')}
</svg>`
}

function drawPortrait({ name, portrait }: Player, x: number, y: number): string {
  const shown = portrait
    ? `<image xlink:href="${portrait}" x="${-portraitRadius}" y="${-portraitRadius}" width="${2 * portraitRadius}" height="${2 * portraitRadius}" preserveAspectRatio="xMidYMid slice" clip-path="url(#face)"/>`
    : `<circle r="${portraitRadius}" fill="#5e57fe"/>${drawLines(layoutText([...name][0] ?? '', 200, 76, 'bold'), -38, 76, '#fff', 0)}`
  return `<g transform="translate(${x} ${y})"><circle r="${portraitRadius + 5}" fill="#fff"/>${shown}</g>`
}

/** So many names as fit, and how many more there are. */
function fitNamesOnOneLine(names: string[]): TextLine[] {
  for (let shown = names.length; shown > 0; shown--) {
    const rest = names.length - shown
    const lines = layoutText(
      [...names.slice(0, shown), ...(rest ? [`+${rest}`] : [])].join(' · '),
      620,
      32,
      'sans',
    )
    if (lines.length === 1 || shown === 1) return lines.slice(0, 1)
  }
  return []
}

/** Each line centred, one below the other. */
function drawLines(lines: TextLine[], top: number, leading: number, color: string, center = centerX): string {
  const letters = lines.flatMap((line, index) =>
    line.glyphs.map(({ svgPath, x, y, scale }) => {
      const left = center - line.width / 2 + x
      const ground = top + leading * (index + 0.86) - y
      return `<path transform="translate(${left.toFixed(1)} ${ground.toFixed(1)}) scale(${scale} ${-scale})" d="${svgPath}"/>`
    }),
  )
  return `<g fill="${color}">${letters.join('')}</g>`
}
