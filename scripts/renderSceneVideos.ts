// Renders the videos that the demo assistant generates: npx tsx scripts/renderSceneVideos.ts [name …]

import { renderScene } from '../backend/assistant/pictures/renderScene'
import { prerenderedVideos } from '../backend/assistant/pictures/videos'
import { encodeVideo } from './encodeVideo'

const requestedNames = process.argv.slice(2)

for (const [name, { scene, seed }] of Object.entries(prerenderedVideos)) {
  // Without arguments, all videos are rendered. Names are the keys of `prerenderedVideos`, which
  // also name the files.
  if (requestedNames.length && !requestedNames.includes(name)) continue
  await encodeVideo({
    path: new URL(`../backend/assistant/media/films/${name}.mp4`, import.meta.url).pathname,
    seconds: 6,
    width: 960,
    height: 540,
    // The ratio has to match the size above: 960 / 540 = 16 / 9.
    drawFrame: (time) => renderScene(scene, seed, { ratio: 16 / 9, time }),
  })
  console.log(name)
}
