import type { AssistantReply, ExpectedReply } from './AssistantReply'
import { type Language, type PhraseKey, translate } from './languages/translations'
import { hasOnly } from './languages/wordLists'
import type { Intent, ProductKind } from './parseRequest'
import { truncateTopic } from './truncateTopic'

/** True if a request names no topic, or only "this". */
export const hasNoTopic = ({ topic }: Intent, language: Language) =>
  hasOnly(topic, language, ['it', 'again', 'more', 'filler'])

/**
 * Returns what to do, or a question to ask first. The assistant may guess what users mean, but only spends credits
 * after a clear request or a yes to its question.
 */
export function clarifyIntent(
  intent: Intent,
  language: Language,
  { quoted = '', currentTopic = '' },
): Intent | AssistantReply {
  const { kind, isGuess } = intent
  const explicitTopic = hasNoTopic(intent, language) ? quoted : intent.topic
  const topic = explicitTopic || currentTopic
  if (!topic) return askForTopic(kind, language)
  return explicitTopic && !isGuess ? { kind, topic } : offerProduct({ kind, topic }, language)
}

const offerPhrases: Record<ProductKind, PhraseKey> = {
  research: 'offerResearch',
  slides: 'offerSlides',
  picture: 'offerPicture',
  film: 'offerFilm',
}

/** Asks before making something that costs credits. Searches are free. */
function offerProduct(intent: Intent, language: Language): Intent | AssistantReply {
  const { kind, topic } = intent
  if (kind === 'search') return intent
  const text = translate(language, offerPhrases[kind], { topic: truncateTopic(topic) })
  return { text, expectedReplies: [{ pattern: 'yes', respond: () => intent }], currentTopic: topic }
}

const askForTopic = (kind: Intent['kind'], language: Language): AssistantReply => ({
  text: translate(language, 'whatAbout'),
  expectedReplies: [expectTopicFor(kind)],
})

export const expectTopicFor = (kind: Intent['kind']): ExpectedReply => ({
  respond: (topic, language) =>
    topic ? offerProduct({ kind, topic }, language) : askForTopic(kind, language),
})
