import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import readerCode from 'zxing-wasm/reader/zxing_reader.wasm?url'
import { qrModules } from './qrCode'

/** The longest sides at which a picture is searched: small codes show in a large one, blurred ones in a small one. */
const searchSizes = { glance: [1280], thorough: [1280, 2560, 640] }
export type Thoroughness = keyof typeof searchSizes

prepareZXingModule({ overrides: { locateFile: () => readerCode } })
// The browser compiles what is used when it is used first, which takes time that nobody has with a code in sight.
findQrCode(drawQrCode('Zorvi')).catch(() => {})

interface ScanRequest {
  picture: ImageBitmap
  thoroughness: Thoroughness
}

// Without a network there may be no reader. Whoever asked hears of it, and begins with another worker.
self.addEventListener(
  'message',
  ({ data }: MessageEvent<ScanRequest>) => void handleRequest(data).catch(reportError),
)

async function handleRequest({ picture, thoroughness }: ScanRequest): Promise<void> {
  let found: string | undefined
  for (const size of searchSizes[thoroughness]) found ||= await scanAtSize(picture, size)
  picture.close()
  self.postMessage(found)
}

async function scanAtSize(picture: ImageBitmap, longestSide: number): Promise<string | undefined> {
  const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height))
  const canvas = new OffscreenCanvas(Math.ceil(picture.width * scale), Math.ceil(picture.height * scale))
  const paint = canvas.getContext('2d', { willReadFrequently: true })!
  paint.imageSmoothingQuality = 'medium'
  paint.drawImage(picture, 0, 0, canvas.width, canvas.height)
  const pixels = paint.getImageData(0, 0, canvas.width, canvas.height)
  brighten(pixels)
  return findQrCode(pixels)
}

async function findQrCode(pixels: ImageData): Promise<string | undefined> {
  const codes = await readBarcodes(pixels, { formats: ['QRCode'], tryHarder: true })
  return codes.find(({ text }) => text)?.text
}

function drawQrCode(text: string): ImageData {
  const modules = qrModules(text)
  const size = (modules.length + 8) * 4
  const paint = new OffscreenCanvas(size, size).getContext('2d')!
  paint.fillStyle = '#fff'
  paint.fillRect(0, 0, size, size)
  paint.fillStyle = '#000'
  for (const [y, row] of modules.entries())
    for (const [x, isDark] of row.entries()) if (isDark) paint.fillRect(4 * x + 16, 4 * y + 16, 4, 4)
  return paint.getImageData(0, 0, size, size)
}

/** The reader takes faint differences for noise, and in the dark there are no others. */
function brighten({ data }: ImageData): void {
  let brightest = 1
  // Of the green, which is most of what an eye sees; not every pixel has to be asked.
  for (let index = 1; index < data.length; index += 12) brightest = Math.max(brightest, data[index]!)
  if (brightest > 127) return
  for (let index = 0; index < data.length; index++) data[index] = (data[index]! * 255) / brightest
}
