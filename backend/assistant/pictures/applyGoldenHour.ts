import { runImageWorker } from '../../files/runImageWorker'

export interface FilteredPhoto {
  jpeg: Uint8Array
  width: number
  height: number
}

/** Gives a photo the light of a late afternoon. Returns undefined if it can't be read. */
export const applyGoldenHour = (photo: Uint8Array): Promise<FilteredPhoto | undefined> =>
  runImageWorker(new URL('./developThread.mjs', import.meta.url), photo)
