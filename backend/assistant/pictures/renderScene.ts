import { decodeFigures, drawFigures } from './Figures'
import { palettes } from './Palette'
import { SvgCanvas } from './SvgCanvas'
import { type SceneName, scenes } from './scenes'
import { pickRandom, seededRandom } from './seededRandom'

/** A picture as SVG, 1200 wide: the same each time for the same words, another one for others. */
export function renderScene(scene: SceneName, words: string, { ratio = 16 / 9, time = 0 } = {}): string {
  const chance = seededRandom(`${scene} ${words}`)
  const canvas = new SvgCanvas(pickRandom(palettes, chance), chance, time)
  const cast = decodeFigures(words)
  const isEmpty = !cast.people && !cast.things.length
  const foreground = isEmpty ? '' : drawFigures(canvas, cast, scene)
  return canvas.toSvg(scenes[scene](canvas) + foreground, ratio)
}
