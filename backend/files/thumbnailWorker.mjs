import { readFileSync } from 'node:fs'
import { parentPort, workerData } from 'node:worker_threads'
import { resize, SamplingFilter } from '@silvia-odwyer/photon-node'
import { isMoving } from './isAnimated.mjs'
import { readPicture } from './readImage.mjs'

const longestSide = 480
/** Of a long screenshot nothing could be made out otherwise. */
const shortestSide = 240

/** What moves is seen so at once, unless that is a long wait: a small copy stands still. */
const mostMoving = 5_000_000

const file = readFileSync(workerData)
if (file.length <= mostMoving && isMoving(file)) process.exit()
const picture = await readPicture(file)
const sides = [picture.get_width(), picture.get_height()]
const scale = Math.min(1, Math.max(longestSide / Math.max(...sides), shortestSide / Math.min(...sides)))
const [width, height] = sides.map((side) => Math.max(1, Math.round(side * scale)))
parentPort.postMessage(resize(picture, width, height, SamplingFilter.Triangle).get_bytes_jpeg(80))
