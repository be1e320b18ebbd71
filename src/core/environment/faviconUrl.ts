import { hostOf } from '../format/hostOf'

/** The favicon of a page's site. Empty if the URL is invalid or no favicon service is configured. */
export function faviconUrl(url: string): string {
  const host = hostOf(url)
  const service = import.meta.env.VITE_FAVICON_SERVICE
  return host && service ? `${service}/s2/favicons?sz=64&domain=${host}` : ''
}
