/*
 * Builds tiny JPEG headers byte by byte and checks the orientation read from them, including the
 * fallback to 1 if it is absent or cut off.
 */
import { expect, test } from 'vitest'
import { exifOrientation } from './exifOrientation'

/** The first bytes of a JPEG: its start, a JFIF segment, the camera's notes with one entry, the picture. */
function jpeg(orientation: number, byteOrder: 'II' | 'MM'): number[] {
  const number = (value: number, bytes: number) => {
    const big = Array.from({ length: bytes }, (_, i) => (value >> (8 * (bytes - 1 - i))) & 255)
    return byteOrder === 'II' ? big.reverse() : big
  }
  const text = (value: string) => [...value].map((letter) => letter.charCodeAt(0))
  // An entry takes 12 bytes: the tag, type 3 (a 16-bit number), a count of 1, and the value padded
  // to four bytes.
  const entry = [...number(0x0112, 2), ...number(3, 2), ...number(1, 4), ...number(orientation, 2), 0, 0]
  const notes = [...text(byteOrder), ...number(42, 2), ...number(8, 4), ...number(1, 2), ...entry, 0, 0, 0, 0]
  const exif = [...text('Exif'), 0, 0, ...notes]
  return [0xff, 0xd8, 0xff, 0xe0, 0, 4, 1, 2, 0xff, 0xe1, 0, exif.length + 2, ...exif, 0xff, 0xda]
}

// The cut leaves 30 bytes, which end right after the entry's tag. The tag still matches, but
// reading the value at offset 36 throws, which gives 1.
test.each([
  ['as noted by one kind of camera', jpeg(6, 'II'), 6],
  ['as noted by the other', jpeg(8, 'MM'), 8],
  ['without notes', [0xff, 0xd8, 0xff, 0xda], 1],
  ['cut short', jpeg(6, 'II').slice(0, 30), 1],
])('reads the turn %s', async (_, bytes, expected) => {
  expect(await exifOrientation(new Blob([new Uint8Array(bytes)]))).toBe(expected)
})
