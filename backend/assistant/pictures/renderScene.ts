import { decodeFigures, drawFigures } from './Figures'
import { palettes } from './Palette'
import { SceneCanvas } from './SceneCanvas'
import { type SceneName, scenes } from './scenes'
import { pickRandom, seededRandom } from './seededRandom'

/**
 * Draws a scene as an SVG that is 1200 wide. The same seed always gives the same image, and may end with figures for
 * the foreground.
 */
export function renderScene(scene: SceneName, seed: string, { ratio = 16 / 9, time = 0 } = {}): string {
  const random = seededRandom(`${scene} ${seed}`)
  const canvas = new SceneCanvas(pickRandom(palettes, random), random, time)
  const figures = decodeFigures(seed)
  const isEmpty = !figures.people && !figures.things.length
  const foreground = isEmpty ? '' : drawFigures(canvas, figures, scene)
  return canvas.toSvg(scenes[scene](canvas) + foreground, ratio)
}
