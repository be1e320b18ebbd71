import { createRequire } from 'node:module'
import type { Language } from '../languages/translations'
import things from './things.json'

const require = createRequire(import.meta.url)

const thingsByWord = new Map(
  Object.entries(things.words).map(([language, words]) => [language, new Map(Object.entries(words))]),
)
const indoorThings = new Set(things.indoors)

/** Animals, vehicles and buildings stand outside, food and what is smaller doesn't. */
export const belongsIndoors = (thing: string) => indoorThings.has(thing)

const maxThings = 3

/** What a text speaks of and can be painted, in the order in which it comes. */
export function findDrawableThings(text: string, language: Language): string[] {
  const known = thingsByWord.get(language)!
  const words = [...new Intl.Segmenter(language, { granularity: 'word' }).segment(text.toLowerCase())]
    .filter(({ isWordLike }) => isWordLike)
    .map(({ segment }) => segment)
  const space = ['ja', 'th', 'zh'].includes(language) ? '' : ' '
  const found: string[] = []
  for (let at = 0; at < words.length; at++) {
    // "Polar bear" before "bear".
    for (const length of [3, 2, 1]) {
      const thing = baseForms(words.slice(at, at + length).join(space), language)
        .map((word) => known.get(word))
        .find(Boolean)
      if (!thing) continue
      found.push(thing)
      at += length - 1
      break
    }
  }
  return [...new Set(found)].slice(0, maxThings)
}

/** As it stands in a dictionary: several become one, and Korean words lose what is joined to them. */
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

/** As SVG, 32 by 32. */
export function thingAsSvg(thing: string): string {
  emojiIcons ??= require('@iconify-json/fluent-emoji-flat/icons.json').icons as Record<
    string,
    { body: string }
  >
  return Object.hasOwn(emojiIcons, thing) ? emojiIcons[thing]!.body : ''
}
