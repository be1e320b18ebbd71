import { inPhotoThread } from '../../files/inPhotoThread'

export interface Developed {
  jpeg: Uint8Array
  width: number
  height: number
}

/** A photo in the light of a late afternoon; undefined when it can't be read. */
export const developPhoto = (photo: Uint8Array): Promise<Developed | undefined> =>
  inPhotoThread(new URL('./developThread.mjs', import.meta.url), photo)
