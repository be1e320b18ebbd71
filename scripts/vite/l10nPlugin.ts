import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const sourceFolder = fileURLToPath(new URL('../../src', import.meta.url))
const codeFile = /(?<!\.test)\.tsx?$/
const staticAccess = /\bS\.current\s*\.(\w+)(\()?/g
const messageFile = /\/l10n\/messages\/\w+\.json$/
/** Access that the plugin can't resolve: `S.current[key]`, `const { signIn } = S.current`, `const { current } = S`. */
const dynamicAccess = /\bS\.current\b(?!\s*\.\w)|\bcurrent\b[^{}]*\}\s*=\s*S\b/

/**
 * Keeps the keys of the texts out of the build, because they are longer than the texts. Each language becomes an array,
 * and `S.current.signIn` becomes `S.text(407)`, an index into that array. Texts that the code never uses are left out.
 */
export function l10nPlugin(settings: Record<string, string | undefined>): Plugin {
  const englishFile = join(sourceFolder, 'l10n/messages/en.json')
  const readKeys = () => Object.keys(JSON.parse(readFileSync(englishFile, 'utf8')))
  let indexByKey = createIndex(readKeys())
  /** Appends texts that were added during live reload, because modules served earlier contain the old indexes. */
  const addNewKeys = () => {
    for (const key of readKeys()) if (!indexByKey.has(key)) indexByKey.set(key, indexByKey.size)
  }

  return {
    name: 'zorvi-messages',
    enforce: 'pre',
    config(_, { command }) {
      if (command !== 'build') return
      const usedKeys = findUsedKeys()
      indexByKey = createIndex(readKeys().filter((key) => usedKeys.has(key)))
    },
    hotUpdate({ file }) {
      if (!messageFile.test(file)) return
      addNewKeys()
      const { moduleGraph, hot } = this.environment
      for (const [id, module] of moduleGraph.idToModuleMap) {
        if (messageFile.test(id)) moduleGraph.invalidateModule(module)
      }
      hot.send({ type: 'full-reload' })
      return []
    },
    transform(code, id) {
      if (messageFile.test(id)) {
        const textByKey = JSON.parse(code) as Record<string, string>
        const texts = [...indexByKey.keys()].map((key) =>
          (textByKey[key] ?? '')
            .replace('{sampleEmail}', settings.VITE_SAMPLE_EMAIL || 'you@example.com')
            .replace(frenchPunctuationSpace, '\u00a0'),
        )
        return {
          code: `export default JSON.parse(${JSON.stringify(JSON.stringify(texts))})`,
          moduleType: 'js',
        }
      }
      const canUseTexts = /\/src\/.*\.tsx?$/.test(id) && !id.endsWith('/l10n/S.ts')
      if (!canUseTexts) return
      const match = dynamicAccess.exec(code)
      if (match) throw new Error(`Write the name of the text after S.current, not "${match[0]}": ${id}`)
      if (!code.includes('S.current')) return
      return {
        code: code.replace(staticAccess, (_, key: string, openingParenthesis?: string) => {
          const index = indexByKey.get(key)
          if (index === undefined) throw new Error(`There is no text called ${key} in l10n/messages/en.json`)
          return openingParenthesis ? `S.format(${index}, ` : `S.text(${index})`
        }),
        map: null,
      }
    },
  }
}

/** Spaces at which a line must not break, because a question mark would end up alone on the next line. */
const frenchPunctuationSpace = /(?<=\S) (?=[!?:;»])|(?<=«) /g

const createIndex = (keys: string[]) => new Map(keys.map((key, index) => [key, index]))

function findUsedKeys(): Set<string> {
  const files = readdirSync(sourceFolder, { recursive: true, encoding: 'utf8' }).filter((name) =>
    codeFile.test(name),
  )
  return new Set(
    files.flatMap((name) =>
      [...readFileSync(join(sourceFolder, name), 'utf8').matchAll(staticAccess)].map(([, key]) => key!),
    ),
  )
}
