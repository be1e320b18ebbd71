import type { SvgName } from './SvgName'

/** The address of one of the app's own drawings. A name without a drawing does not compile. */
export const svgUrl = (name: SvgName): string => `/pictures/${name}.svg`

/** Names that two folders used for different pictures; their drawings carry the folder's name in front. */
const AMBIGUOUS_FILE_NAMES = ['icon_report', 'selected']

/**
 * Stored records and the back end call a drawing by its old file name, as "assets/images/ic_ai.png". Anything else
 * is an address already.
 */
export function resolveAssetUrl(source: string): string {
  const [, folder, stem] = /^assets\/(?:.*\/)?([^/]+)\/([^/]+)\.\w+$/.exec(source) ?? []
  if (!stem) return source
  return `/pictures/${AMBIGUOUS_FILE_NAMES.includes(stem) ? `${folder}_${stem}` : stem}.svg`
}
