import { isObject, parseJson } from '../../src/core/json/Codec'
import { sanitizeJson } from '../../src/core/json/sanitizeJson'
import { ImError, ImErrorCode } from '../../src/platform/im/ImClient'
import { isKnownHost } from '../requireKnownHost'

/** Fields with the URL of an image or a video. Not `shareUrl`, which is a link that users open themselves. */
const mediaKey = /(^|_)ur[il]$|^(cover|first_frame)$/
/** Also matches an empty URL, and "null", which stands for a missing image. */
const relativeUrl = /^(\/?\w[\w./%-]*)?$/

/**
 * Refuses a member's message with images or videos on other hosts, which would learn the IP addresses of all members,
 * and when they are online. Updates the host in URLs of our own files, because ADDRESS may have changed while a message
 * was in the outbox.
 */
export function requireOwnMedia<T extends object>(fields: T, publicUrl: string | undefined): T {
  const replaceUrls = (value: unknown, key = ''): unknown => {
    if (Array.isArray(value)) return value.map((item) => replaceUrls(item, key))
    if (isObject(value)) {
      return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, replaceUrls(item, name)]))
    }
    if (typeof value !== 'string') return value
    // Messages contain templates as a JSON string.
    if (key === 'template_dict') return JSON.stringify(replaceUrls(sanitizeJson(parseJson(value))) ?? null)
    return mediaKey.test(key) ? toOwnUrl(value, publicUrl) : value
  }
  return replaceUrls(fields) as T
}

function toOwnUrl(url: string, publicUrl: string | undefined): string {
  if (relativeUrl.test(url)) return url
  const { protocol = '', host = '', pathname = '' } = URL.canParse(url) ? new URL(url) : {}
  if (/^https?:$/.test(protocol)) {
    const isOwnFile = pathname.startsWith('/files/')
    if (isOwnFile && publicUrl) return new URL(pathname, publicUrl).href
    if (isKnownHost(host, publicUrl)) return url
    if (isOwnFile) return pathname
  }
  throw new ImError(ImErrorCode.refused, 'The message contains images from another website')
}
