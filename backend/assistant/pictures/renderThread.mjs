import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { parentPort } from 'node:worker_threads'
import { initWasm, Resvg } from '@resvg/resvg-wasm'
import { PhotonImage } from '@silvia-odwyer/photon-node'

const ready = initWasm(readFile(createRequire(import.meta.url).resolve('@resvg/resvg-wasm/index_bg.wasm')))

parentPort.on('message', async ({ id, svg, width }) => {
  await ready
  const drawn = new Resvg(svg, { fitTo: { mode: 'width', value: width } }).render()
  const picture = new PhotonImage(drawn.pixels, drawn.width, drawn.height)
  parentPort.postMessage({ id, jpeg: picture.get_bytes_jpeg(88) })
  picture.free()
  drawn.free()
})
