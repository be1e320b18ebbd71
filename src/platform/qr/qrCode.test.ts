import { expect, test } from 'vitest'
import { qrModules, readQrCode } from './qrCode'

/** As a camera would see it: each module 6 pixels wide, with a margin. */
function photograph(modules: boolean[][]): ImageData {
  const size = (modules.length + 8) * 6
  const data = new Uint8ClampedArray(size * size * 4).fill(255)
  for (let y = 0; y < size; y++)
    for (let x = 0; x < size; x++) {
      if (modules[Math.floor(y / 6) - 4]?.[Math.floor(x / 6) - 4])
        data.fill(0, (y * size + x) * 4, (y * size + x) * 4 + 3)
    }
  return { data, width: size, height: size, colorSpace: 'srgb' }
}

test('what is written as a code is read from its picture', () => {
  const link = 'https://zorvi.test/g/86007195'
  expect(readQrCode(photograph(qrModules(link)))).toBe(link)
  expect(readQrCode(photograph(qrModules(link, 'high', 8)))).toBe(link)
  expect(readQrCode(photograph([]))).toBeUndefined()
})
