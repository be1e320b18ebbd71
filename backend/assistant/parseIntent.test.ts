import { expect, test } from 'vitest'
import en from './languages/en.json'
import { languages, translationsFor } from './languages/translations'
import { parseIntent } from './parseIntent'
import { parseFigures } from './pictures/Figures'

test('what the assistant says that one can say is understood', () => {
  const offered = languages.flatMap((language) => {
    const { able, remark } = translationsFor(language).answers
    const words = [able, ...remark].join('\n').matchAll(/(?<!\*)\*[“„«「 ]*([^*]+?)[”“»」 ]*\*(?!\*)/g)
    return [...words].map(([, words]) => [language, words!] as const)
  })
  expect(offered.length).toBeGreaterThan(4 * languages.length - 1)
  expect(offered.filter(([language, words]) => !parseIntent(words, language))).toEqual([])
})

test('people and things of a title come into its picture', () => {
  expect(parseFigures('The four of us at the beach with a dog', 'en', 9)).toEqual({
    people: 4,
    things: ['dog'],
  })
  expect(parseFigures('All of us', 'en', 3)).toEqual({ people: 3, things: [] })
  expect(parseFigures('白い犬と猫', 'ja', 3)).toEqual({ people: 0, things: ['dog', 'cat'] })
})

test('every language has words for everything', () => {
  const places = (text: string) => text.match(/\{\w+\}/g)
  for (const language of languages) {
    const { words } = translationsFor(language)
    expect(Object.entries(words).map(([name, text]) => [name, places(text)])).toEqual(
      Object.entries(en.words).map(([name, text]) => [name, places(text)]),
    )
  }
})
