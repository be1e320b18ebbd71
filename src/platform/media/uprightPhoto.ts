import { exifOrientation } from './exifOrientation'
import { takingTurns } from './takingTurns'

/** A photo in full takes fifty megabytes of memory and more. */
const inTurn = takingTurns(1)

/**
 * The same photo, stored the way up in which it is seen: cameras note a turn beside it, which not everybody reads.
 * Undefined when the file is no picture that this phone can show.
 */
export function uprightPhoto(file: File): Promise<File | undefined> {
  return inTurn(async () => {
    try {
      const picture = await createImageBitmap(file)
      try {
        const isUpright = file.type !== 'image/jpeg' || (await exifOrientation(file)) === 1
        return isUpright ? file : await draw(picture, file)
      } finally {
        picture.close()
      }
    } catch {
      return undefined
    }
  })
}

async function draw(picture: ImageBitmap, { name, type }: File): Promise<File> {
  const canvas = new OffscreenCanvas(picture.width, picture.height)
  canvas.getContext('2d')!.drawImage(picture, 0, 0)
  return new File([await canvas.convertToBlob({ type, quality: 0.95 })], name, { type })
}
