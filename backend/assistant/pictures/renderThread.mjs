/*
 * Answers each message with an SVG by a JPEG of the wanted width, under the same `id`, since
 * answers may overlap.
 */
import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { parentPort } from 'node:worker_threads'
import { initWasm, Resvg } from '@resvg/resvg-wasm'
import { PhotonImage } from '@silvia-odwyer/photon-node'

/**
 * Started once on loading; every message waits for this promise before it uses resvg.
 */
const ready = initWasm(readFile(createRequire(import.meta.url).resolve('@resvg/resvg-wasm/index_bg.wasm')))

/** Converts embedded WebP images to JPEG, because resvg leaves out WebP. */
const convertWebpImages = (svg) =>
  svg.replace(/data:image\/webp;base64,([\w+/=]+)/g, (_, content) => {
    const image = PhotonImage.new_from_byteslice(Buffer.from(content, 'base64'))
    const jpeg = Buffer.from(image.get_bytes_jpeg(90)).toString('base64')
    // Memory in WebAssembly has to be released by hand.
    image.free()
    return `data:image/jpeg;base64,${jpeg}`
  })

parentPort.on('message', async ({ id, svg, width }) => {
  await ready
  try {
    const rendered = new Resvg(convertWebpImages(svg), { fitTo: { mode: 'width', value: width } }).render()
    const image = new PhotonImage(rendered.pixels, rendered.width, rendered.height)
    parentPort.postMessage({ id, made: image.get_bytes_jpeg(88) })
    image.free()
    rendered.free()
  } catch (error) {
    // A failure is posted as well, so the sender gets an answer for this `id`.
    parentPort.postMessage({ id, error: `An image could not be rendered: ${error}` })
  }
})
