import { readFileSync } from 'node:fs'
import { parentPort, workerData } from 'node:worker_threads'
import { resize, SamplingFilter } from '@silvia-odwyer/photon-node'
import { isAnimated } from './isAnimated.mjs'
import { readImage } from './readImage.mjs'

const longestSide = 480
/** Keeps the content of long screenshots recognizable. */
const shortestSide = 240

/** Animations up to this size get no thumbnail, so that they play immediately. Thumbnails are still images. */
const maxAnimationBytes = 5_000_000

const file = readFileSync(workerData)
if (file.length <= maxAnimationBytes && isAnimated(file)) process.exit()
const picture = await readImage(file)
const sides = [picture.get_width(), picture.get_height()]
const scale = Math.min(1, Math.max(longestSide / Math.max(...sides), shortestSide / Math.min(...sides)))
const [width, height] = sides.map((side) => Math.max(1, Math.round(side * scale)))
parentPort.postMessage(resize(picture, width, height, SamplingFilter.Triangle).get_bytes_jpeg(80))
