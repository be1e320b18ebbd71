// Films the stand-in's scenes anew: npx tsx scripts/renderSceneVideos.ts, when they have changed.

import { renderScene } from '../backend/assistant/pictures/renderScene'
import { recordedVideos } from '../backend/assistant/pictures/videos'
import { encodeVideo } from './encodeVideo'

const chosen = process.argv.slice(2)

for (const [name, { scene, seed: words }] of Object.entries(recordedVideos)) {
  if (chosen.length && !chosen.includes(name)) continue
  await encodeVideo({
    path: new URL(`../backend/assistant/media/films/${name}.mp4`, import.meta.url).pathname,
    seconds: 6,
    width: 960,
    height: 540,
    drawFrame: (time) => renderScene(scene, words, { ratio: 16 / 9, time }),
  })
  console.log(name)
}
