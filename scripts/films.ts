// Films the stand-in's scenes anew: npx tsx scripts/films.ts, when they have changed.
import { paint } from '../backend/assistant/pictures/paint'
import { type SceneName, scenes } from '../backend/assistant/pictures/scenes'
import { encodeFilm } from './encodeFilm'

const chosen = process.argv.slice(2) as SceneName[]

for (const scene of chosen.length ? chosen : (Object.keys(scenes) as SceneName[])) {
  await encodeFilm({
    path: new URL(`../backend/assistant/media/films/${scene}.mp4`, import.meta.url).pathname,
    seconds: 6,
    width: 960,
    height: 540,
    draw: (time) => paint(scene, 'film', { ratio: 16 / 9, time }),
  })
  console.log(scene)
}
