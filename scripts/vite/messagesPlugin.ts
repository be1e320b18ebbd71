import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const sourceFolder = fileURLToPath(new URL('../../src', import.meta.url))
const codeFile = /(?<!\.test)\.tsx?$/
const textAccess = /\bS\.current\s*\.(\w+)(\()?/g
const messageTable = /\/l10n\/messages\/\w+\.json$/
/** Whatever reads a text without naming it: `S.current[key]`, `const { signIn } = S.current`, `const { current } = S`. */
const unnamedAccess = /\bS\.current\b(?!\s*\.\w)|\bcurrent\b[^{}]*\}\s*=\s*S\b/

/**
 * The names of the texts are longer than the texts. So none of them is shipped: `S.current.signIn` becomes
 * `S.text(407)`, its place in the sorted list of keys, and a language is an array in that order. A build ships only the
 * texts that the sources read, which it can tell because each of them is read by its name.
 */
export function messagesPlugin(settings: Record<string, string | undefined>): Plugin {
  const english = join(sourceFolder, 'l10n/messages/en.json')
  const known = () => Object.keys(JSON.parse(readFileSync(english, 'utf8')))
  let places = indexByKey(known())
  /** Texts that are added under live reload come last: what is served already goes on to find its own. */
  const learn = () => {
    for (const key of known()) if (!places.has(key)) places.set(key, places.size)
  }

  return {
    name: 'zorvi-messages',
    enforce: 'pre',
    config(_, { command }) {
      if (command !== 'build') return
      const used = findUsedTexts()
      places = indexByKey(known().filter((key) => used.has(key)))
    },
    hotUpdate({ file }) {
      if (!messageTable.test(file)) return
      learn()
      const { moduleGraph, hot } = this.environment
      for (const [id, module] of moduleGraph.idToModuleMap) {
        if (messageTable.test(id)) moduleGraph.invalidateModule(module)
      }
      hot.send({ type: 'full-reload' })
      return []
    },
    transform(code, id) {
      if (messageTable.test(id)) {
        const table = JSON.parse(code) as Record<string, string>
        const texts = [...places.keys()].map((key) =>
          (table[key] ?? '')
            .replace('{sampleEmail}', settings.VITE_SAMPLE_EMAIL || 'you@example.com')
            .replace(frenchPunctuationSpace, '\u00a0'),
        )
        return {
          code: `export default JSON.parse(${JSON.stringify(JSON.stringify(texts))})`,
          moduleType: 'js',
        }
      }
      if (!/\/src\/.*\.tsx?$/.test(id) || id.endsWith('/l10n/S.ts')) return
      const bad = unnamedAccess.exec(code)
      if (bad) throw new Error(`Write the name of the text after S.current, not "${bad[0]}": ${id}`)
      if (!code.includes('S.current')) return
      return {
        code: code.replace(textAccess, (_, key: string, call?: string) => {
          const place = places.get(key)
          if (place === undefined) throw new Error(`There is no text called ${key} in l10n/messages/en.json`)
          return call ? `S.format(${place}, ` : `S.text(${place})`
        }),
        map: null,
      }
    },
  }
}

/** No line ends there: a question mark would stand alone on the next one. */
const frenchPunctuationSpace = /(?<=\S) (?=[!?:;»])|(?<=«) /g

const indexByKey = (keys: string[]) => new Map(keys.map((key, place) => [key, place]))

function findUsedTexts(): Set<string> {
  const files = readdirSync(sourceFolder, { recursive: true, encoding: 'utf8' }).filter((name) =>
    codeFile.test(name),
  )
  return new Set(
    files.flatMap((name) =>
      [...readFileSync(join(sourceFolder, name), 'utf8').matchAll(textAccess)].map(([, key]) => key!),
    ),
  )
}
