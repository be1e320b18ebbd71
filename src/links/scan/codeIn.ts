import { readQrCode } from '../../platform/qr/qrCode'

/** Codes are found in pictures of this size; larger ones only take longer. */
const longestSide = 800

/** The text of the code in a picture or in what a camera shows. */
export function codeIn(source: HTMLVideoElement | ImageBitmap | null | undefined): string | undefined {
  if (!source) return undefined
  const [width, height] =
    source instanceof HTMLVideoElement
      ? [source.videoWidth, source.videoHeight]
      : [source.width, source.height]
  if (!width || !height) return undefined
  const scale = Math.min(1, longestSide / Math.max(width, height))
  const canvas = new OffscreenCanvas(Math.round(width * scale), Math.round(height * scale))
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  context.drawImage(source, 0, 0, canvas.width, canvas.height)
  return readQrCode(context.getImageData(0, 0, canvas.width, canvas.height))
}
