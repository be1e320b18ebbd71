import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { parentPort } from 'node:worker_threads'
import { initWasm, Resvg } from '@resvg/resvg-wasm'
import { PhotonImage } from '@silvia-odwyer/photon-node'

const ready = initWasm(readFile(createRequire(import.meta.url).resolve('@resvg/resvg-wasm/index_bg.wasm')))

/** Pictures within the drawing may be WebP, which it would leave out. */
const readable = (svg) =>
  svg.replace(/data:image\/webp;base64,([\w+/=]+)/g, (_, content) => {
    const picture = PhotonImage.new_from_byteslice(Buffer.from(content, 'base64'))
    const jpeg = Buffer.from(picture.get_bytes_jpeg(90)).toString('base64')
    picture.free()
    return `data:image/jpeg;base64,${jpeg}`
  })

parentPort.on('message', async ({ id, svg, width }) => {
  await ready
  try {
    const drawn = new Resvg(readable(svg), { fitTo: { mode: 'width', value: width } }).render()
    const picture = new PhotonImage(drawn.pixels, drawn.width, drawn.height)
    parentPort.postMessage({ id, made: picture.get_bytes_jpeg(88) })
    picture.free()
    drawn.free()
  } catch (error) {
    parentPort.postMessage({ id, error: `A picture could not be drawn: ${error}` })
  }
})
