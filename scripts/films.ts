// Films the stand-in's scenes anew: npx tsx scripts/films.ts, when they have changed.
import { films } from '../backend/assistant/pictures/films'
import { paint } from '../backend/assistant/pictures/paint'
import { encodeFilm } from './encodeFilm'

const chosen = process.argv.slice(2)

for (const [name, { scene, words }] of Object.entries(films)) {
  if (chosen.length && !chosen.includes(name)) continue
  await encodeFilm({
    path: new URL(`../backend/assistant/media/films/${name}.mp4`, import.meta.url).pathname,
    seconds: 6,
    width: 960,
    height: 540,
    draw: (time) => paint(scene, words, { ratio: 16 / 9, time }),
  })
  console.log(name)
}
