import { readFileSync } from 'node:fs'
import { parentPort, workerData } from 'node:worker_threads'
import { PhotonImage, resize, SamplingFilter } from '@silvia-odwyer/photon-node'

const longestSide = 480

const picture = PhotonImage.new_from_byteslice(readFileSync(workerData))
const [width, height] = [picture.get_width(), picture.get_height()]
const scale = Math.min(1, longestSide / Math.max(width, height))
const small = resize(
  picture,
  Math.max(1, Math.round(width * scale)),
  Math.max(1, Math.round(height * scale)),
  SamplingFilter.Triangle,
)
parentPort.postMessage(small.get_bytes_jpeg(80))
