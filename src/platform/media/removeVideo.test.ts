/*
 * Checks where a photo is cut when an `ftyp` box follows it or starts it.
 */
import { expect, test } from 'vitest'
import { removeVideo } from './removeVideo'

const mp4 = '\0\0\0\x18ftypmp42\0\0\0\0'

test.each([
  [
    'cuts off the video behind a JPEG',
    `\xff\xd8many pixels\xff\xd9${mp4}sound`,
    '\xff\xd8many pixels\xff\xd9',
  ],
  ['keeps an AVIF image', '\0\0\0\x1cftypavif\0\0\0\0pixels', undefined],
])('%s', async (_, photo, expected = photo) => {
  // Each character becomes one byte, so `\xff` is 255, and latin1 turns it back unchanged.
  const bytes = Uint8Array.from(photo, (character) => character.charCodeAt(0))
  const result = await removeVideo(new Blob([bytes], { type: 'image/jpeg' }))
  expect(Buffer.from(await result.arrayBuffer()).toString('latin1')).toBe(expected)
  expect(result.type).toBe('image/jpeg')
})
