import { hostOf } from '../format/hostOf'

/**
 * The sign of the site that a web page belongs to, from the favicon service that the build names; unset, from the back
 * end. Empty without a site.
 */
export function faviconAddress(url: string): string {
  const host = hostOf(url)
  return host && `${import.meta.env.VITE_FAVICON_SERVICE ?? ''}/s2/favicons?sz=64&domain=${host}`
}
