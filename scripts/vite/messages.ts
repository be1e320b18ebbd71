import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

/**
 * The names of the texts are longer than the texts. So none of them is shipped: `S.current.signIn` becomes
 * `S.text(907)`, its place in the sorted list of keys, and a language is an array in that order.
 */
export function messages(settings: Record<string, string | undefined>): Plugin {
  const english = new URL('../../src/l10n/messages/en.json', import.meta.url)
  const places = new Map(
    Object.keys(JSON.parse(readFileSync(english, 'utf8'))).map((key, place) => [key, place]),
  )

  return {
    name: 'zorvi-messages',
    enforce: 'pre',
    transform(code, id) {
      if (/\/l10n\/messages\/\w+\.json$/.test(id)) {
        const table = JSON.parse(code) as Record<string, string>
        const texts = [...places.keys()].map((key) =>
          (table[key] ?? '').replace('{sampleEmail}', settings.VITE_SAMPLE_EMAIL ?? ''),
        )
        return {
          code: `export default JSON.parse(${JSON.stringify(JSON.stringify(texts))})`,
          moduleType: 'js',
        }
      }
      if (!/\.tsx?$/.test(id) || !code.includes('S.current')) return
      return {
        code: code.replace(/\bS\.current\s*\.(\w+)(\()?/g, (_, key: string, call?: string) => {
          const place = places.get(key)
          if (place === undefined) throw new Error(`There is no text called ${key} in l10n/messages/en.json`)
          return call ? `S.format(${place}, ` : `S.text(${place})`
        }),
        map: null,
      }
    },
  }
}
