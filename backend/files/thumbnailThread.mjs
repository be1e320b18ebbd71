import { readFileSync } from 'node:fs'
import { parentPort, workerData } from 'node:worker_threads'
import { resize, SamplingFilter } from '@silvia-odwyer/photon-node'
import { readPicture } from './readPicture.mjs'

const longestSide = 480
/** Of a long screenshot nothing could be made out otherwise. */
const shortestSide = 240

const picture = await readPicture(readFileSync(workerData))
const sides = [picture.get_width(), picture.get_height()]
const scale = Math.min(1, Math.max(longestSide / Math.max(...sides), shortestSide / Math.min(...sides)))
const [width, height] = sides.map((side) => Math.max(1, Math.round(side * scale)))
parentPort.postMessage(resize(picture, width, height, SamplingFilter.Triangle).get_bytes_jpeg(80))
