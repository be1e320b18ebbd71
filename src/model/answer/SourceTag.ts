import { type Codec, isObject, listOf, parseJson, text } from '../../core/json/Codec'

/** A page of the web on which a step of the assistant's work rests. */
export interface SourceTag {
  name: string
  url: string
  favicon: string
}

export const SourceTag: Codec<SourceTag> = {
  read(value) {
    if (!isObject(value)) return undefined
    const url = text.read(value.url) ?? ''
    const name = value.title ?? value.name ?? ''
    if (typeof name !== 'string') return undefined
    return { name: name || siteName(url, url), url, favicon: text.read(value.favicon) ?? '' }
  },
}

/** The site that an address belongs to, as people call it. */
export function siteName(url: string, otherwise: string): string {
  return URL.canParse(url) ? new URL(url).host.replace('www.', '') : otherwise
}

/** The web pages listed in a JSON text; undefined when it holds no list. */
export const parseSources = (json: string): SourceTag[] | undefined => listOf(SourceTag).read(parseJson(json))
