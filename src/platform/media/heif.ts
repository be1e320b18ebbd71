import libraryUrl from 'libheif-js/libheif-wasm/libheif-bundle.mjs?url'
import { withTimeout } from '../withTimeout'

/** Timeout for loading the decoder, in ms. Connections can hang without an error, and other photos are waiting. */
const decoderLoadTimeout = 60_000

/** The part of the decoder's API that is used here. The library has no types for it. */
interface HeifImage {
  is_primary(): boolean
  get_width(): number
  get_height(): number
  /** Outputs the pixels with rotation and mirroring applied. */
  display(pixels: ImageData, done: (pixels: ImageData | null) => void): void
}

/** Detects HEIC, the iPhone's photo format, and its relatives by content, whatever the file is called. */
export async function isHeif(file: Blob): Promise<boolean> {
  return /ftyp(he[iv][cmsx]|m[is]f1)/.test(await file.slice(0, 12).text())
}

/** Decodes the primary image, for browsers without HEIF support. Loads the decoder on first use. */
export async function decodeHeif(photo: Blob): Promise<ImageBitmap> {
  const decoderModule = await withTimeout(
    decoderLoadTimeout,
    import(/* @vite-ignore */ libraryUrl).catch((error) => {
      // Probably offline. `reportError` triggers `worker.onerror` in the page, which retries with a new worker.
      reportError(error)
      throw error
    }),
  )
  if (!decoderModule) throw new Error('Loading the HEIC decoder timed out')
  // Create a new instance for each photo, because the decoder never frees its memory.
  const library = decoderModule.default()
  const content = new Uint8Array(await photo.arrayBuffer())
  const images: HeifImage[] = new library.HeifDecoder().decode(content)
  const image = images.find((image) => image.is_primary())
  if (!image) throw new Error('The file has no primary image')
  // Phones may use the Display P3 color space. The file says so either by name, in two-byte characters, or by number.
  const header = (await photo.slice(0, 16_384).text()).replaceAll('\0', '')
  // Don't use `new ImageData`: Firefox only supports sRGB, and throws if a color space is given there.
  const context = new OffscreenCanvas(1, 1).getContext('2d')!
  const pixels = context.createImageData(image.get_width(), image.get_height(), {
    colorSpace: /Display P3|DCI-P3 D65|nclx\f/.test(header) ? 'display-p3' : 'srgb',
  })
  await new Promise<void>((resolve, reject) => {
    image.display(pixels, (result) => (result ? resolve() : reject(new Error('The image is damaged'))))
  })
  return createImageBitmap(pixels)
}
