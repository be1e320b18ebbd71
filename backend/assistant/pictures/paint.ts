import { Canvas } from './Canvas'
import { drawCast, readCast } from './Cast'
import { chanceOf, oneOf } from './chance'
import { lights } from './Light'
import { type SceneName, scenes } from './scenes'

/** A picture as SVG, 1200 wide: the same each time for the same words, another one for others. */
export function paint(scene: SceneName, words: string, { ratio = 16 / 9, time = 0 } = {}): string {
  const chance = chanceOf(`${scene} ${words}`)
  const canvas = new Canvas(oneOf(lights, chance), chance, time)
  const cast = readCast(words)
  const isEmpty = !cast.people && !cast.things.length
  const foreground = isEmpty ? '' : drawCast(canvas, cast, scene)
  return canvas.finish(scenes[scene](canvas) + foreground, ratio)
}
