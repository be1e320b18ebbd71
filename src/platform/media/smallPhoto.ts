import { inPhotoWorker } from './inPhotoWorker'

const largest = 1000

/** The photo for where it is never shown large; undefined when it is no picture that this phone can show. */
export async function smallPhoto(photo: Blob): Promise<Blob | undefined> {
  const isSmall = Math.floor(photo.size / 1024) <= largest
  return isSmall ? photo : inPhotoWorker('small', photo)
}
