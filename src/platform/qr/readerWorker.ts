import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import readerCode from 'zxing-wasm/reader/zxing_reader.wasm?url'
import { qrModules } from './qrCode'

/** Longest side of the scanned image, in px. Small codes need a large image, blurred codes a small one. */
const searchSizes = { glance: [1280], thorough: [1280, 2560, 640] }
export type Thoroughness = keyof typeof searchSizes

prepareZXingModule({ overrides: { locateFile: () => readerCode } })
// Warm-up: the browser compiles the reader on first use, which would delay the first scan.
findQrCode(drawQrCode('Zorvi')).catch(() => {})

interface ScanRequest {
  picture: ImageBitmap
  thoroughness: Thoroughness
}

// Loading the reader fails when offline. `reportError` triggers `worker.onerror` in the page, which starts a new worker
// for the next scan.
self.addEventListener(
  'message',
  ({ data }: MessageEvent<ScanRequest>) => void handleRequest(data).catch(reportError),
)

async function handleRequest({ picture, thoroughness }: ScanRequest): Promise<void> {
  let text: string | undefined
  for (const size of searchSizes[thoroughness]) text ||= await scanAtSize(picture, size)
  picture.close()
  self.postMessage(text)
}

async function scanAtSize(image: ImageBitmap, longestSide: number): Promise<string | undefined> {
  const scale = Math.min(1, longestSide / Math.max(image.width, image.height))
  const canvas = new OffscreenCanvas(Math.ceil(image.width * scale), Math.ceil(image.height * scale))
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.imageSmoothingQuality = 'medium'
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  const pixels = context.getImageData(0, 0, canvas.width, canvas.height)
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
  const context = new OffscreenCanvas(size, size).getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, size, size)
  context.fillStyle = '#000'
  for (const [y, row] of modules.entries())
    for (const [x, isDark] of row.entries()) if (isDark) context.fillRect(4 * x + 16, 4 * y + 16, 4, 4)
  return context.getImageData(0, 0, size, size)
}

/** Brightens dark images, because the reader takes low contrast for noise. */
function brighten({ data }: ImageData): void {
  let brightest = 1
  // Samples the green channel of every third pixel, because green contributes most to perceived brightness.
  for (let index = 1; index < data.length; index += 12) brightest = Math.max(brightest, data[index]!)
  if (brightest > 127) return
  for (let index = 0; index < data.length; index++) data[index] = (data[index]! * 255) / brightest
}
