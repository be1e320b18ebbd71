/*
 * Checks with a small gray JPEG of one channel that the size is kept and that the top left pixel
 * gets more red than blue.
 */
import sharp from 'sharp'
import { expect, test } from 'vitest'
import { applyGoldenHour } from './applyGoldenHour'

test('adds warm light to black-and-white photos, too', async () => {
  const photo = sharp({ create: { width: 40, height: 20, channels: 3, background: '#808080' } })
  const filtered = await applyGoldenHour(await photo.toColourspace('b-w').jpeg().toBuffer())
  expect(filtered).toMatchObject({ width: 40, height: 20 })
  const [red, , blue] = await sharp(filtered!.jpeg).raw().toBuffer()
  expect(red).toBeGreaterThan(blue!)
})
