import { type Line, setLines } from '../assistant/products/setLines'

interface Player {
  name: string
  /** As an address with the picture in it; without one, their first letter has to do. */
  portrait: string | undefined
}

interface Poster {
  /** The same, of the whole game. */
  picture: string
  title: string
  ending: string
  players: Player[]
}

export const posterWidth = 720
const height = 1560
const middle = posterWidth / 2
const radius = 70
const mostFaces = 6

/** What is left of a story when it is over: how it ended, and who was there. As SVG. */
export function drawPoster({ picture, title, ending, players }: Poster): string {
  const titled = setLines(title, 620, 84, 'serif')
  const below = 1380
  const titleTop = below - 40 - titled.length * 88
  const names = inOneLine(players.map(({ name }) => name))
  const faces = players.slice(0, mostFaces)
  const step = Math.min(radius * 1.7, 560 / Math.max(1, faces.length))
  const first = middle - (step * (faces.length - 1)) / 2
  return `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 ${posterWidth} ${height}">
<defs><linearGradient id="shade" x1="0" x2="0" y1="0" y2="1"><stop offset="0" stop-color="#020d26" stop-opacity=".45"/><stop offset=".2" stop-color="#020d26" stop-opacity="0"/><stop offset=".45" stop-color="#020d26" stop-opacity=".1"/><stop offset=".72" stop-color="#020d26" stop-opacity=".88"/><stop offset="1" stop-color="#020d26"/></linearGradient><clipPath id="face"><circle r="${radius}"/></clipPath></defs>
<image xlink:href="${picture}" width="${posterWidth}" height="${height}" preserveAspectRatio="xMidYMid slice"/>
<rect width="${posterWidth}" height="${height}" fill="url(#shade)"/>
${faces.map((player, index) => face(player, first + index * step, titleTop - 190)).join('')}
${write(names, titleTop - 70, 32, '#dcdcf4')}
${write(titled, titleTop, 88, '#ffffff')}
${write(setLines(ending, 620, 38, 'sans'), below, 50, '#ffd98c')}
</svg>`
}

function face({ name, portrait }: Player, x: number, y: number): string {
  const shown = portrait
    ? `<image xlink:href="${portrait}" x="${-radius}" y="${-radius}" width="${2 * radius}" height="${2 * radius}" preserveAspectRatio="xMidYMid slice" clip-path="url(#face)"/>`
    : `<circle r="${radius}" fill="#5e57fe"/>${write(setLines([...name][0] ?? '', 200, 76, 'bold'), -38, 76, '#fff', 0)}`
  return `<g transform="translate(${x} ${y})"><circle r="${radius + 5}" fill="#fff"/>${shown}</g>`
}

/** So many names as fit, and how many more there are. */
function inOneLine(names: string[]): Line[] {
  for (let shown = names.length; shown > 0; shown--) {
    const rest = names.length - shown
    const lines = setLines(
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
function write(lines: Line[], top: number, leading: number, color: string, center = middle): string {
  const letters = lines.flatMap((line, index) =>
    line.letters.map(({ outline, x, y, scale }) => {
      const left = center - line.width / 2 + x
      const ground = top + leading * (index + 0.86) - y
      return `<path transform="translate(${left.toFixed(1)} ${ground.toFixed(1)}) scale(${scale} ${-scale})" d="${outline}"/>`
    }),
  )
  return `<g fill="${color}">${letters.join('')}</g>`
}
