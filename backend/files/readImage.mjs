import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { PhotonImage } from '@silvia-odwyer/photon-node'
import { countPixels } from './countPixels.mjs'

/**
 * Limits memory use, because a file of a few kilobytes can contain any number of pixels. Decoding takes 12 bytes per
 * pixel for photos and 16 for other images. Phones take photos with 108 megapixels.
 */
const maxPixels = { photo: 110_000_000, other: 64_000_000 }

/** Decodes an uploaded image and replaces transparency with white, because the result is saved as a JPEG. */
export async function readImage(file) {
  const isPhoto = file.readUInt16BE() === 0xffd8
  if (countPixels(file) > maxPixels[isPhoto ? 'photo' : 'other']) throw new Error('This image is too large')
  // JPEGs have no transparency.
  if (isPhoto) return PhotonImage.new_from_byteslice(file)
  const isAvif = file.subarray(4, 12).toString('latin1') === 'ftypavif'
  const image = isAvif ? await readAvif(file) : PhotonImage.new_from_byteslice(file)
  const [width, height] = [image.get_width(), image.get_height()]
  const pixels = image.get_raw_pixels()
  // Free the original now, because `pixels` is a copy, and the result will be another one.
  image.free()
  for (let offset = 0; offset < pixels.length; offset += 4) {
    const opacity = pixels[offset + 3] / 255
    if (opacity === 1) continue
    for (let i = offset; i < offset + 3; i++) pixels[i] = pixels[i] * opacity + 255 * (1 - opacity)
    pixels[offset + 3] = 255
  }
  return new PhotonImage(pixels, width, height)
}

async function readAvif(file) {
  const { default: decode, init } = await import('@jsquash/avif/decode.js')
  const decoderPath = createRequire(import.meta.url).resolve('@jsquash/avif/codec/dec/avif_dec.wasm')
  await init(new WebAssembly.Module(readFileSync(decoderPath)))
  const { data, width, height } = await decode(file)
  return new PhotonImage(new Uint8Array(data.buffer), width, height)
}
