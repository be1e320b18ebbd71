import { runInPhotoWorker } from './runInPhotoWorker'

const maxSizeInKiB = 1000

/** The photo for where it is never shown large; undefined when it is no picture that this phone can show. */
export async function compressPhoto(photo: Blob): Promise<Blob | undefined> {
  const isSmall = Math.floor(photo.size / 1024) <= maxSizeInKiB
  return isSmall ? photo : runInPhotoWorker('small', photo)
}
