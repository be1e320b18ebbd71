import { type Codec, isObject, listOf, parseJson, text } from '../../core/json/Codec'

/** A web page used as a source in a step of a task. */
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

/** Host name without "www.", or the fallback for invalid URLs. */
export function siteName(url: string, fallback: string): string {
  return URL.canParse(url) ? new URL(url).host.replace('www.', '') : fallback
}

/** Parses a JSON list of sources. Undefined if the JSON isn't a list. */
export const parseSources = (json: string): SourceTag[] | undefined => listOf(SourceTag).read(parseJson(json))
