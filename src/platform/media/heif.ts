import libraryUrl from 'libheif-js/libheif-wasm/libheif-bundle.mjs?url'
import { withTimeout } from '../withTimeout'

/** For the library to come, in milliseconds: lines die without a word, and other photos wait meanwhile. */
const decoderLoadTimeout = 60_000

/** What is used of the library, which has no types for it. */
interface HeifImage {
  is_primary(): boolean
  get_width(): number
  get_height(): number
  /** As it is to be seen: turned and mirrored. */
  display(pixels: ImageData, done: (pixels: ImageData | null) => void): void
}

/** HEIC, in which iPhones keep their photos, and its kin, whatever the file is called. */
export async function isHeif(file: Blob): Promise<boolean> {
  return /ftyp(he[iv][cmsx]|m[is]f1)/.test(await file.slice(0, 12).text())
}

/** The main picture of such a file, for browsers that can't read it; the library comes with the first one. */
export async function decodeHeif(photo: Blob): Promise<ImageBitmap> {
  const code = await withTimeout(
    decoderLoadTimeout,
    import(/* @vite-ignore */ libraryUrl).catch((error) => {
      // There is no network. Whoever asked hears of it, and begins with another worker.
      reportError(error)
      throw error
    }),
  )
  if (!code) throw new Error('The reader of HEIC photos is still on its way')
  // One for each photo, as it never gives its memory back.
  const library = code.default()
  const content = new Uint8Array(await photo.arrayBuffer())
  const images: HeifImage[] = new library.HeifDecoder().decode(content)
  const image = images.find((image) => image.is_primary())
  if (!image) throw new Error('This file has no picture')
  // The colours of phones may be stronger, as their files say: by name, in letters of two bytes, or by a number.
  const notes = (await photo.slice(0, 16_384).text()).replaceAll('\0', '')
  // Not by `new ImageData`, where Firefox refuses to hear of colours: it knows no others.
  const paint = new OffscreenCanvas(1, 1).getContext('2d')!
  const pixels = paint.createImageData(image.get_width(), image.get_height(), {
    colorSpace: /Display P3|DCI-P3 D65|nclx\f/.test(notes) ? 'display-p3' : 'srgb',
  })
  await new Promise<void>((resolve, reject) => {
    image.display(pixels, (shown) => (shown ? resolve() : reject(new Error('This picture is damaged'))))
  })
  return createImageBitmap(pixels)
}
