import { hostOf } from '../format/hostOf'

/** The sign of the site that a web page belongs to. Empty without a site, or a service in the settings that knows signs. */
export function faviconUrl(url: string): string {
  const host = hostOf(url)
  const service = import.meta.env.VITE_FAVICON_SERVICE
  return host && service ? `${service}/s2/favicons?sz=64&domain=${host}` : ''
}
