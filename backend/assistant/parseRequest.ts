import type { Language, WordListName } from './languages/translations'
import { contains, phrasePattern, thingLists, trimPhrases } from './languages/wordLists'

export type ProductKind = 'slides' | 'film' | 'research' | 'picture'

/** A user's request to make something or to look something up. */
export interface Intent {
  kind: ProductKind | 'search'
  /** Empty if the user didn't name one. */
  topic: string
  /** The user may mean something else, so the assistant asks before it spends credits. */
  isGuess?: boolean | undefined
}

const topicMarkers = ['about', 'draw', 'search'] as const
/** In these languages, the thing usually follows its topic: "volcano slides". */
const topicFirstLanguages: readonly Language[] = ['ja', 'ko', 'zh']

/** Returns what remains without the words of a request: "Yes, about cats please" becomes "cats". */
export function trimRequest(message: string, language: Language): string {
  const isTopicFirst = topicFirstLanguages.includes(language)
  return trimPhrases(
    // Separately, or "draw Hello Kitty" loses a word.
    trimPhrases(message, language, ['hello', 'yes', 'filler'], ['thanks', 'filler']),
    language,
    [...(isTopicFirst ? (['draw', 'search'] as const) : thingLists), 'asking', 'filler', 'about'],
    ['asking', 'filler', ...(isTopicFirst ? ([...thingLists, 'about'] as const) : [])],
  )
}

const sentenceSegmenter = new Intl.Segmenter(undefined, { granularity: 'sentence' })

function firstSentence(text: string, language: Language): string {
  const [sentence] = sentenceSegmenter.segment(text)
  return trimPhrases(sentence?.segment ?? '', language, [], ['asking', 'filler', 'thanks'])
}

/** Finds the thing that a message asks for, and its topic. */
export function parseRequest(message: string, language: Language): Intent | undefined {
  const find = (...lists: WordListName[]) => [...message.matchAll(phrasePattern(message, language, lists))]
  const things = thingLists
    .flatMap((list) => find(list).map(({ index }) => ({ list, index })))
    .sort((one, other) => one.index - other.index)
  const isTopicFirst = topicFirstLanguages.includes(language)
  const thing = things.at(isTopicFirst ? -1 : 0)
  if (!thing) return undefined
  const kind = thing.list === 'draw' ? 'picture' : thing.list
  const isAsking = contains(message, language, 'asking')

  // "Can you make slides about owls?"
  const rest = trimRequest(message, language)
  const requestWords = message.replace(rest, ' ')
  const isMarked = contains(requestWords, language, ...topicMarkers)
  // "Slides, thanks!" is praise.
  const isPraise = !rest && !isAsking && contains(message, language, 'thanks')
  if (contains(requestWords, language, ...thingLists) && !isPraise)
    return { kind, topic: firstSentence(rest, language), isGuess: rest !== '' && !isMarked }

  // "My boss wants slides about owls."
  const marker = find(...topicMarkers).find(({ index }) => index >= thing.index)
  const textAfterMarker = marker ? message.slice(marker.index + marker[0].length) : ''
  const partWithTopic = isTopicFirst ? message.slice(0, thing.index) : textAfterMarker
  const topic = firstSentence(trimRequest(partWithTopic, language), language)
  return topic || isAsking ? { kind, topic, isGuess: true } : undefined
}
