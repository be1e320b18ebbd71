/*
 * Runs the plugin's hooks by hand, without a bundler, against the real en.json and sources.
 * `config` must come first, because it narrows the index to the keys in use.
 */
import { expect, test } from 'vitest'
import { l10nPlugin } from './l10nPlugin'

type Hook = (...values: unknown[]) => { code: string } | undefined

const plugin = l10nPlugin({}) as unknown as { config: Hook; transform: Hook }
plugin.config({}, { command: 'build' })

test('a build includes only the texts that the code uses, at the indexes that the code refers to', () => {
  // `aISheet` is a text that no code uses.
  const messages = JSON.stringify({ signIn: 'Entrar', aISheet: 'Hoja de IA' })
  const { code } = plugin.transform(messages, '/src/l10n/messages/es.json')!
  // The generated module holds JSON inside a string literal: the inner parse gives the string, the
  // outer one the array.
  const texts: string[] = JSON.parse(JSON.parse(/JSON\.parse\((.*)\)$/.exec(code)![1]!))
  // The line break checks that the name may follow on the next line.
  const index = /S\.text\((\d+)\)/.exec(plugin.transform('S.current\n  .signIn', '/src/a.ts')!.code)![1]!

  expect(texts[Number(index)]).toBe('Entrar')
  expect(texts).not.toContain('Hoja de IA')
})

test.each([
  ['S.current[key]', 'name of the text'],
  ['const { signIn } = S.current', 'name of the text'],
  ['const { current } = S', 'name of the text'],
  ['S.current.notATextAtAll', 'no text called notATextAtAll'],
])('%s fails the build with the error "%s"', (code, message) => {
  expect(() => plugin.transform(code, '/src/a.ts')).toThrow(message)
})
