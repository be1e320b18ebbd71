import { mimeType } from '../files/mimeType'
import { runInPhotoWorker } from './runInPhotoWorker'

/**
 * Converts a photo so that all devices can display it: a common format, a limited size, and upright pixels instead of
 * an EXIF orientation, which some programs ignore. Undefined if the browser can't decode the file.
 */
export async function normalizePhoto(file: File): Promise<File | undefined> {
  const photo = await runInPhotoWorker('upright', file)
  if (!photo) return undefined
  const { type } = photo
  const hasMatchingName = type !== 'image/jpeg' || mimeType(file.name) === type
  return new File([photo], hasMatchingName ? file.name : `${file.name.replace(/\.\w+$/, '')}.jpg`, { type })
}
