import type { PictureName } from './PictureName'

/** The address of one of the app's own drawings. A name without a drawing does not compile. */
export const picture = (name: PictureName): string => `/pictures/${name}.svg`

/**
 * Stored records and the back end call a drawing by its old file name, as "assets/images/ic_ai.png". Anything else
 * is an address already.
 */
export const pictureOrUrl = (source: string): string =>
  source.startsWith('assets/') ? `/pictures/${source.replace(/^.*\//, '').replace(/\.\w+$/, '')}.svg` : source
