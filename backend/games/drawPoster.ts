import { layoutText, type TextLine } from '../assistant/products/layoutText'

interface Player {
  name: string
  /** Data URL. Without one, the poster shows the first letter of the name. */
  portrait: string | undefined
}

interface Poster {
  title: string
  ending: string
  players: Player[]
}

export const posterWidth = 720
export const posterHeight = 1560
const centerX = posterWidth / 2
const portraitRadius = 70
const maxPortraits = 6

/** Draws the ending and the players of a game as SVG, to be put over the game's image. */
export function drawPoster({ title, ending, players }: Poster): string {
  const titleLines = layoutText(title, 620, 84, 'serif')
  const endingTop = 1380
  const titleTop = endingTop - 40 - titleLines.length * 88
  const nameLines = fitNamesOnOneLine(players.map(({ name }) => name))
  const shownPlayers = players.slice(0, maxPortraits)
  const distance = Math.min(portraitRadius * 1.7, 560 / Math.max(1, shownPlayers.length))
  const firstX = centerX - (distance * (shownPlayers.length - 1)) / 2
  return `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 ${posterWidth} ${posterHeight}">
<defs><linearGradient id="shade" x1="0" x2="0" y1="0" y2="1"><stop offset="0" stop-color="#020d26" stop-opacity=".45"/><stop offset=".2" stop-color="#020d26" stop-opacity="0"/><stop offset=".45" stop-color="#020d26" stop-opacity=".1"/><stop offset=".72" stop-color="#020d26" stop-opacity=".88"/><stop offset="1" stop-color="#020d26"/></linearGradient><clipPath id="face"><circle r="${portraitRadius}"/></clipPath></defs>
<rect width="${posterWidth}" height="${posterHeight}" fill="url(#shade)"/>
${shownPlayers.map((player, index) => drawPortrait(player, firstX + index * distance, titleTop - 190)).join('')}
${drawLines(nameLines, titleTop - 70, 32, '#dcdcf4')}
${drawLines(titleLines, titleTop, 88, '#ffffff')}
${drawLines(layoutText(ending, 620, 38, 'sans'), endingTop, 50, '#ffd98c')}
</svg>`
}

function drawPortrait({ name, portrait }: Player, x: number, y: number): string {
  const content = portrait
    ? `<image xlink:href="${portrait}" x="${-portraitRadius}" y="${-portraitRadius}" width="${2 * portraitRadius}" height="${2 * portraitRadius}" preserveAspectRatio="xMidYMid slice" clip-path="url(#face)"/>`
    : `<circle r="${portraitRadius}" fill="#5e57fe"/>${drawLines(layoutText([...name][0] ?? '', 200, 76, 'bold'), -38, 76, '#fff', 0)}`
  return `<g transform="translate(${x} ${y})"><circle r="${portraitRadius + 5}" fill="#fff"/>${content}</g>`
}

/** As many names as fit on the line, and the number of the remaining ones. */
function fitNamesOnOneLine(names: string[]): TextLine[] {
  for (let shownCount = names.length; shownCount > 0; shownCount--) {
    const hiddenCount = names.length - shownCount
    const lines = layoutText(
      [...names.slice(0, shownCount), ...(hiddenCount ? [`+${hiddenCount}`] : [])].join(' · '),
      620,
      32,
      'sans',
    )
    if (lines.length === 1 || shownCount === 1) return lines.slice(0, 1)
  }
  return []
}

/** Centers each line. */
function drawLines(lines: TextLine[], top: number, leading: number, color: string, center = centerX): string {
  const glyphs = lines.flatMap((line, index) =>
    line.glyphs.map(({ svgPath, x, y, scale }) => {
      const glyphX = center - line.width / 2 + x
      const baseline = top + leading * (index + 0.86) - y
      return `<path transform="translate(${glyphX.toFixed(1)} ${baseline.toFixed(1)}) scale(${scale} ${-scale})" d="${svgPath}"/>`
    }),
  )
  return `<g fill="${color}">${glyphs.join('')}</g>`
}
