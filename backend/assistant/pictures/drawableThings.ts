import { createRequire } from 'node:module'
import type { Language } from '../languages/translations'
import things from './things.json'

const require = createRequire(import.meta.url)

const thingsByWord = new Map(
  Object.entries(things.words).map(([language, words]) => [language, new Map(Object.entries(words))]),
)
const indoorThings = new Set(things.indoors)

/** True for food and small objects. Animals, vehicles and buildings belong outdoors. */
export const belongsIndoors = (thing: string) => indoorThings.has(thing)

const maxThings = 3

/** Finds the things in a text that can be drawn, in the order of the text. */
export function findDrawableThings(text: string, language: Language): string[] {
  const thingsInLanguage = thingsByWord.get(language)!
  const words = [...new Intl.Segmenter(language, { granularity: 'word' }).segment(text.toLowerCase())]
    .filter(({ isWordLike }) => isWordLike)
    .map(({ segment }) => segment)
  const separator = ['ja', 'th', 'zh'].includes(language) ? '' : ' '
  const foundThings: string[] = []
  for (let index = 0; index < words.length; index++) {
    // Try "polar bear" before "bear".
    for (const length of [3, 2, 1]) {
      const thing = baseForms(words.slice(index, index + length).join(separator), language)
        .map((word) => thingsInLanguage.get(word))
        .find(Boolean)
      if (!thing) continue
      foundThings.push(thing)
      index += length - 1
      break
    }
  }
  return [...new Set(foundThings)].slice(0, maxThings)
}

/** Possible dictionary forms: without plural endings, or without Korean particles. */
function baseForms(word: string, language: Language): string[] {
  if (language === 'ko')
    return [word, word.replace(/(?:이랑|하고|에서|을|를|이|가|은|는|의|와|과|랑|도|에)$/, '')]
  if (language === 'de') return [word, word.replace(/(?:en|er|e|n|s)$/, '')]
  if (['en', 'es', 'fr', 'pt'].includes(language)) {
    return [
      word,
      word.replace(/s$/, ''),
      word.replace(/es$/, ''),
      word.replace(/ies$/, 'y'),
      word.replace(/x$/, ''),
    ]
  }
  return [word]
}

let emojiIcons: Record<string, { body: string }> | undefined

/** An emoji as SVG, 32 × 32. */
export function emojiSvgBody(thing: string): string {
  emojiIcons ??= require('@iconify-json/fluent-emoji-flat/icons.json').icons as Record<
    string,
    { body: string }
  >
  return Object.hasOwn(emojiIcons, thing) ? emojiIcons[thing]!.body : ''
}
