/*
 * Calls the plugin's hooks directly, first `config` as for a build and then `transform`, and
 * examines the code or the error that comes out.
 */
import { expect, test } from 'vitest'
import { messagesPlugin } from './messagesPlugin'

type Hook = (...values: unknown[]) => { code: string } | undefined

const plugin = messagesPlugin({}) as unknown as { config: Hook; transform: Hook }
plugin.config({}, { command: 'build' })

test('a build ships the texts that are read, each in the place that the code asks for', () => {
  // Relies on the sources reading `signIn` but not `aISheet`, which therefore gets no place
  // although this table has a text for it.
  const table = JSON.stringify({ signIn: 'Entrar', aISheet: 'Hoja de IA' })
  const { code } = plugin.transform(table, '/src/l10n/messages/es.json')!
  const texts: string[] = JSON.parse(JSON.parse(/JSON\.parse\((.*)\)$/.exec(code)![1]!))
  const place = /S\.text\((\d+)\)/.exec(plugin.transform('S.current\n  .signIn', '/src/a.ts')!.code)![1]!

  // The number comes from a code module and the array from a language module, so this fails if
  // their orders differ.
  expect(texts[Number(place)]).toBe('Entrar')
  expect(texts).not.toContain('Hoja de IA')
})

test.each([
  ['S.current[key]', 'name of the text'],
  ['const { signIn } = S.current', 'name of the text'],
  ['const { current } = S', 'name of the text'],
  ['S.current.notATextAtAll', 'no text called notATextAtAll'],
])('%s breaks the build, where the app would show a blank', (code, reason) => {
  expect(() => plugin.transform(code, '/src/a.ts')).toThrow(reason)
})
