/*
 * Builds a `Source` from a title and a URL that may both be missing.
 */
import { hostOf } from '../../core/format/hostOf'
import type { Source } from './SourcesDialog'

/** Adds the site's `/favicon.ico`. */
export function sourceWithFavicon({ title = '', url = '' }: { title?: string; url?: string }): Source {
  const host = hostOf(url)
  return { title, url, icon: host ? `${url.split('//')[0]}//${host}/favicon.ico` : url }
}
