import type { AssistantReply, ExpectedReply } from './AssistantReply'
import { type Language, type PhraseKey, translate } from './languages/translations'
import { yes } from './languages/yesNo'
import { normalizeTopic } from './normalizeTopic'
import type { Intent, ProductKind } from './parseIntent'
import { truncateTopic } from './truncateTopic'

/** Refers to the quoted message or the previous topic, as in "make slides of it" or "slides of what?". */
const pronounPattern =
  /^(?:this|that|it|these|what|esto|eso|ça|ceci|das|dies|isso|isto|ini|itu|ito|[こそ]れで?|[이그][거걸]로?|这个|นี้)?$/iu

/** True for "draw this", "draw me as a pirate" and a mere "draw", in reply to a photo. */
export const refersToPhoto = (topic: string) =>
  pronounPattern.test(normalizeTopic(topic)) || /^(?:this|that|it|me|us|him|her|them)\b/i.test(topic)

/**
 * Returns what to do, or a question to ask first. The assistant may guess what users mean, but only spends credits
 * after a clear request or a yes to its question.
 */
export function clarifyIntent(
  { kind, topic, isGuess }: Intent,
  language: Language,
  { quoted = '', referredTopic = '' },
): Intent | AssistantReply {
  const explicitTopic = pronounPattern.test(normalizeTopic(topic)) ? quoted : topic
  const resolved = { kind, topic: normalizeTopic(explicitTopic || referredTopic) }
  if (!resolved.topic) return askForTopic(kind, language)
  return explicitTopic && !isGuess ? resolved : offerProduct(resolved, language)
}

/** A single word like "film" may be the answer to a question, but "make a film instead" is a new request. */
export const couldBeAnswer = ({ topic }: Intent, text: string) => !topic && !/\s/.test(text)

/** Tells "slides please" from "presentation on Monday". */
export const isOneOrTwoWords = (text: string) => text.split(/\s+/).length < 3

/**
 * Returns the previous topic if the request refers to it: "make slides of it", or "slides please" after an offer. "Can
 * you make slides for us?" is a new request.
 */
export function resolveReferredTopic(
  { topic }: Intent,
  text: string,
  { currentTopic, isTopicImplied }: { currentTopic: string; isTopicImplied: boolean },
): string {
  const acceptsOffer =
    isTopicImplied && (isOneOrTwoWords(text) || yes.test(text.split(/[,.!、，。！]/, 1)[0]!))
  // `clarifyIntent` only uses the result if `topic` is empty or a pronoun.
  return topic || acceptsOffer ? currentTopic : ''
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
  return { text, expectedReplies: [{ pattern: yes, respond: () => intent }], currentTopic: topic }
}

export const askForTopic = (kind: Intent['kind'], language: Language): AssistantReply => ({
  text: translate(language, 'whatAbout'),
  expectedReplies: [expectTopicFor(kind)],
})

/** Accepts any text as the topic, even "Games" or "Film". */
export const expectTopicFor = (kind: Intent['kind']): ExpectedReply => ({
  acceptsAnything: true,
  respond: (topic, language) =>
    topic ? offerProduct({ kind, topic }, language) : askForTopic(kind, language),
})
