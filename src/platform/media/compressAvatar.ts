import { runInPhotoWorker } from './runInPhotoWorker'

const maxSizeInKiB = 1000

/** Shrinks a large photo that is never shown large. Resolves to undefined if the browser can't decode it. */
export async function compressAvatar(photo: Blob): Promise<Blob | undefined> {
  const isSmall = Math.floor(photo.size / 1024) <= maxSizeInKiB
  return isSmall ? photo : runInPhotoWorker('small', photo)
}
