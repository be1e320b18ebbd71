import type { AssistantReply, ExpectedReply } from './AssistantReply'
import { extractTopic } from './extractTopic'
import { type Language, type PhraseKey, translate } from './languages/translations'
import { yes } from './languages/yesNo'
import type { Intent, ProductKind } from './parseIntent'
import { truncateTopic } from './truncateTopic'

/** "Make slides of it": what they reply to, or spoke of last. "Of what?" asks for that, too. */
const pronounPattern =
  /^(?:this|that|it|these|what|esto|eso|ça|ceci|das|dies|isso|isto|ini|itu|ito|[こそ]れで?|[이그][거걸]로?|这个|นี้)?$/iu

/**
 * What is to be done now, or asked first. It may guess what somebody means, but nobody pays for a guess: what costs begins
 * with an order that names it, or with a yes to a question that does.
 */
export function resolveIntent(
  { kind, topic, isGuess }: Intent,
  language: Language,
  { quoted = '', subject = '' },
): Intent | AssistantReply {
  const named = pronounPattern.test(extractTopic(topic)) ? quoted : topic
  const whole = { kind, topic: extractTopic(named || subject) }
  if (!whole.topic) return askForTopic(kind, language)
  return named && !isGuess ? whole : offerProduct(whole, language)
}

/** "Film" may be the answer to a question, but not "make a film instead". */
export const couldBeAnswer = ({ topic }: Intent, text: string) => !topic && !/\s/.test(text)

/** "Slides please", but not "presentation on Monday". */
export const isOneOrTwoWords = (text: string) => text.split(/\s+/).length < 3

/**
 * What an order refers to: "make slides of it". "Slides please" and "yes, make slides" accept what was offered, but "can
 * you make slides for us?" is a new order.
 */
export function resolveReferredTopic(
  { topic }: Intent,
  text: string,
  { subject, isOffered }: { subject: string; isOffered: boolean },
): string {
  const acceptsOffer = isOffered && (isOneOrTwoWords(text) || yes.test(text.split(/[,.!、，。！]/, 1)[0]!))
  return topic || acceptsOffer ? subject : ''
}

const offerPhrases: Record<ProductKind, PhraseKey> = {
  research: 'offerResearch',
  slides: 'offerSlides',
  picture: 'offerPicture',
  film: 'offerFilm',
}

/** To look something up is free. */
function offerProduct(wish: Intent, language: Language): Intent | AssistantReply {
  const { kind, topic } = wish
  if (kind === 'search') return wish
  const text = translate(language, offerPhrases[kind], { topic: truncateTopic(topic) })
  return { text, expectedReplies: [{ pattern: yes, respond: () => wish }], currentTopic: topic }
}

export const askForTopic = (kind: Intent['kind'], language: Language): AssistantReply => ({
  text: translate(language, 'whatAbout'),
  expectedReplies: [expectTopicFor(kind)],
})

/** Their answer as it is, also "Games" or "Film". */
export const expectTopicFor = (kind: Intent['kind']): ExpectedReply => ({
  acceptsAnything: true,
  respond: (topic, language) =>
    topic ? offerProduct({ kind, topic }, language) : askForTopic(kind, language),
})
