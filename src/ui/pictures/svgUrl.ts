import type { SvgName } from './SvgName'

/** The URL of one of the app's own icons and illustrations. Names without a file don't compile. */
export const svgUrl = (name: SvgName): string => `/pictures/${name}.svg`

/** File names that two folders used for different images. Their SVGs have the folder's name as a prefix. */
const AMBIGUOUS_FILE_NAMES = ['icon_report', 'selected']

/**
 * Converts the old file names that stored records and the back end use, such as "assets/images/ic_ai.png", to URLs.
 * Returns URLs as they are.
 */
export function resolveLegacyAssetUrl(source: string): string {
  const [, folder, stem] = /^assets\/(?:.*\/)?([^/]+)\/([^/]+)\.\w+$/.exec(source) ?? []
  if (!stem) return source
  return `/pictures/${AMBIGUOUS_FILE_NAMES.includes(stem) ? `${folder}_${stem}` : stem}.svg`
}
