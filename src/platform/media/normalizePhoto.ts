import { mimeType } from '../files/mimeType'
import { runInPhotoWorker } from './runInPhotoWorker'

/**
 * The same photo as everybody can see it: of a common kind and no larger than phones can show, and stored the way up in
 * which it is seen, for cameras note a turn beside it, which not everybody reads. Undefined when the file is no picture
 * that this phone can show.
 */
export async function normalizePhoto(file: File): Promise<File | undefined> {
  const photo = await runInPhotoWorker('upright', file)
  if (!photo) return undefined
  const { type } = photo
  const isNamedSo = type !== 'image/jpeg' || mimeType(file.name) === type
  return new File([photo], isNamedSo ? file.name : `${file.name.replace(/\.\w+$/, '')}.jpg`, { type })
}
