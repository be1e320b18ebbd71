/*
 * Encodes links with `qrModules`, paints the modules into an in-memory image and lets a real
 * reader decode them, so that a code of the right width still fails if it can't be read.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import { qrModules } from './qrCode'

prepareZXingModule({
  overrides: {
    wasmBinary: new Uint8Array(readFileSync('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm')).buffer,
  },
})

/** Draws the code as a camera would see it: 6 px per module, with a margin. */
function drawQrCode(modules: boolean[][]): ImageData {
  const size = (modules.length + 8) * 6
  const data = new Uint8ClampedArray(size * size * 4).fill(255)
  for (let y = 0; y < size; y++)
    for (let x = 0; x < size; x++) {
      // In the margin the indexes match no module, so the pixel stays white. Clearing three of the
      // four bytes keeps alpha at 255.
      if (modules[Math.floor(y / 6) - 4]?.[Math.floor(x / 6) - 4])
        data.fill(0, (y * size + x) * 4, (y * size + x) * 4 + 3)
    }
  return { data, width: size, height: size, colorSpace: 'srgb' } as ImageData
}

// Version 8 is 21 + 4 * 7 = 49 modules wide. The long link doesn't fit there with high correction,
// so it gets version 10 with 57.
test.each([
  ['https://zorvi.test/g/86007195', undefined, undefined, 25],
  ['https://zorvi.test/g/86007195', 'high', 8, 49],
  [`https://zorvi.test/userinfo/${'7'.repeat(90)}`, 'high', 8, 57],
] as const)(
  'encodes %s (correction %s, version %s) as a readable code that is %i modules wide',
  async (link, ecc, version, size) => {
    const modules = qrModules(link, ecc, version)
    expect(modules).toHaveLength(size)
    expect((await readBarcodes(drawQrCode(modules)))[0]?.text).toBe(link)
  },
)
