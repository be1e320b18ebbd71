import { inBrief } from './inBrief'
import { type Language, type Phrase, say } from './languages/speech'
import { yes } from './languages/yes'
import type { Next, Saying } from './Saying'
import { topicIn } from './topicIn'
import type { ProductKind, Wish } from './wishes'

/** "Make slides of it": what they reply to, or spoke of last. "Of what?" asks for that, too. */
const pointing =
  /^(?:this|that|it|these|what|esto|eso|ça|ceci|das|dies|isso|isto|ini|itu|ito|[こそ]れで?|[이그][거걸]로?|这个|นี้)?$/iu

/**
 * What is to be done now, or asked first. It may guess what somebody means, but nobody pays for a guess: what costs begins
 * with an order that names it, or with a yes to a question that does.
 */
export function settle(
  { kind, topic, isGuess }: Wish,
  language: Language,
  { quoted = '', subject = '' },
): Wish | Saying {
  const named = pointing.test(topicIn(topic)) ? quoted : topic
  const whole = { kind, topic: topicIn(named || subject) }
  if (!whole.topic) return askAbout(kind, language)
  return named && !isGuess ? whole : offer(whole, language)
}

/** "Film" may be the answer to a question, but not "make a film instead". */
export const mayAnswer = ({ topic }: Wish, text: string) => !topic && !/\s/.test(text)

/** "Slides please", but not "presentation on Monday". */
export const isBrief = (text: string) => text.split(/\s+/).length < 3

/**
 * What an order refers to: "make slides of it". "Slides please" and "yes, make slides" accept what was offered, but "can
 * you make slides for us?" is a new order.
 */
export function referredSubject(
  { topic }: Wish,
  text: string,
  { subject, isOffered }: { subject: string; isOffered: boolean },
): string {
  const acceptsOffer = isOffered && (isBrief(text) || yes.test(text.split(/[,.!、，。！]/, 1)[0]!))
  return topic || acceptsOffer ? subject : ''
}

const offers: Record<ProductKind, Phrase> = {
  research: 'offerResearch',
  slides: 'offerSlides',
  picture: 'offerPicture',
  film: 'offerFilm',
}

/** To look something up is free. */
function offer(wish: Wish, language: Language): Wish | Saying {
  const { kind, topic } = wish
  if (kind === 'search') return wish
  const text = say(language, offers[kind], { topic: inBrief(topic) })
  return { text, next: [{ words: yes, answer: () => wish }], subject: topic }
}

export const askAbout = (kind: Wish['kind'], language: Language): Saying => ({
  text: say(language, 'whatAbout'),
  next: [subjectFor(kind)],
})

/** Their answer as it is, also "Games" or "Film". */
export const subjectFor = (kind: Wish['kind']): Next => ({
  isOpen: true,
  answer: (topic, language) => (topic ? offer({ kind, topic }, language) : askAbout(kind, language)),
})
