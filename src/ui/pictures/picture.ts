import type { PictureName } from './PictureName'

/** The address of one of the app's own drawings. A name without a drawing does not compile. */
export const picture = (name: PictureName): string => `/pictures/${name}.svg`

/** Names that two folders used for different pictures; their drawings carry the folder's name in front. */
const SHARED_STEMS = ['icon_report', 'selected']

/**
 * Stored records and the back end call a drawing by its old file name, as "assets/images/ic_ai.png". Anything else
 * is an address already.
 */
export function pictureOrUrl(source: string): string {
  const [, folder, stem] = /^assets\/(?:.*\/)?([^/]+)\/([^/]+)\.\w+$/.exec(source) ?? []
  if (!stem) return source
  return `/pictures/${SHARED_STEMS.includes(stem) ? `${folder}_${stem}` : stem}.svg`
}
