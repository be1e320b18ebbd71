import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { PhotonImage } from '@silvia-odwyer/photon-node'
import { pixelsIn } from './countPixels.mjs'

/**
 * Each takes 12 bytes in a photo, 16 in another picture, and a file of a few kilobytes can hold any number. Phones take
 * photos of 108 megapixels.
 */
const mostPixels = { photo: 110_000_000, other: 64_000_000 }

/** Any picture that people send, on white: the JPEGs that are made of it can't be seen through. */
export async function readPicture(file) {
  const isPhoto = file.readUInt16BE() === 0xffd8
  if (pixelsIn(file) > mostPixels[isPhoto ? 'photo' : 'other']) throw new Error('This picture is too large')
  // It can't be seen through either.
  if (isPhoto) return PhotonImage.new_from_byteslice(file)
  const isAvif = file.subarray(4, 12).toString('latin1') === 'ftypavif'
  const picture = isAvif ? await readAvif(file) : PhotonImage.new_from_byteslice(file)
  const [width, height] = [picture.get_width(), picture.get_height()]
  const pixels = picture.get_raw_pixels()
  // There is a copy now, and will be another one.
  picture.free()
  for (let at = 0; at < pixels.length; at += 4) {
    const opacity = pixels[at + 3] / 255
    if (opacity === 1) continue
    for (let i = at; i < at + 3; i++) pixels[i] = pixels[i] * opacity + 255 * (1 - opacity)
    pixels[at + 3] = 255
  }
  return new PhotonImage(pixels, width, height)
}

async function readAvif(file) {
  const { default: decode, init } = await import('@jsquash/avif/decode.js')
  const reader = createRequire(import.meta.url).resolve('@jsquash/avif/codec/dec/avif_dec.wasm')
  await init(new WebAssembly.Module(readFileSync(reader)))
  const { data, width, height } = await decode(file)
  return new PhotonImage(new Uint8Array(data.buffer), width, height)
}
