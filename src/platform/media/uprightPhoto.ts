import { inPhotoWorker } from './inPhotoWorker'

/**
 * The same photo, stored the way up in which it is seen: cameras note a turn beside it, which not everybody reads.
 * Undefined when the file is no picture that this phone can show.
 */
export async function uprightPhoto(file: File): Promise<File | undefined> {
  const photo = await inPhotoWorker('upright', file)
  return photo && new File([photo], file.name, { type: file.type })
}
