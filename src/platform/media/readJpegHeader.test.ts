/*
 * Builds small JPEG headers byte by byte and checks the size and orientation read from them, in
 * both byte orders, with defaults where the data are absent or cut short.
 */
import { expect, test } from 'vitest'
import { readJpegHeader } from './readJpegHeader'

/** A Huffman table and the start of a frame of 4000 × 3000 px. */
const frame = [0xff, 0xc4, 0, 2, 0xff, 0xc0, 0, 11, 8, 0x0b, 0xb8, 0x0f, 0xa0, 1, 0, 0x11, 0]
const size = { width: 4000, height: 3000 }

/** The first bytes of a JPEG: a JFIF segment, EXIF data with one entry, and a frame. */
function jpeg(orientation: number, byteOrder: 'II' | 'MM'): number[] {
  const number = (value: number, bytes: number) => {
    // With 2 bytes, 0x0112 becomes [0x01, 0x12], or [0x12, 0x01] for `II`.
    const big = Array.from({ length: bytes }, (_, i) => (value >> (8 * (bytes - 1 - i))) & 255)
    return byteOrder === 'II' ? big.reverse() : big
  }
  const text = (value: string) => [...value].map((letter) => letter.charCodeAt(0))
  const entry = [...number(0x0112, 2), ...number(3, 2), ...number(1, 4), ...number(orientation, 2), 0, 0]
  // The 8 is the offset of the directory, counted from the byte order mark; the last four zeros
  // say that no other directory follows.
  const tiff = [...text(byteOrder), ...number(42, 2), ...number(8, 4), ...number(1, 2), ...entry, 0, 0, 0, 0]
  const exif = [...text('Exif'), 0, 0, ...tiff]
  return [0xff, 0xd8, 0xff, 0xe0, 0, 4, 1, 2, 0xff, 0xe1, 0, exif.length + 2, ...exif, ...frame, 0xff, 0xda]
}

// Cut after 30 bytes, the EXIF entry still has its tag but not its value, so reading it throws and
// the defaults remain.
test.each([
  ['a JPEG with little-endian EXIF data', jpeg(6, 'II'), { ...size, orientation: 6 }],
  ['a JPEG with big-endian EXIF data', jpeg(8, 'MM'), { ...size, orientation: 8 }],
  ['a JPEG without EXIF data as upright', [0xff, 0xd8, ...frame], { ...size, orientation: 1 }],
  ['an incomplete JPEG as 0 × 0', jpeg(6, 'II').slice(0, 30), { width: 0, height: 0, orientation: 1 }],
  ['a PNG as 0 × 0', [0x89, 0x50, ...frame], { width: 0, height: 0, orientation: 1 }],
])('reads the size and orientation of %s', async (_, bytes, expected) => {
  expect(await readJpegHeader(new Blob([new Uint8Array(bytes)]))).toEqual(expected)
})
