import { isQuestion, smallTalkIn } from './languages/smallTalk'
import { isRefusal, type Wish } from './wishes'

/** What the assistant says, and what it makes of the answer when it has asked something. */
export interface Saying {
  text: string
  /** In a message of its own: of a long one people see the beginning. */
  question?: string
  /** The first that fits. */
  next?: Next[]
  /** What "make slides of it" is about then. */
  subject?: string
}

export interface Next {
  /** The answers that are meant; without it, all that are no small talk, refusals or questions. */
  words?: RegExp | undefined
  /** A question is an answer, too. */
  isOpen?: boolean | undefined
  /** A wish is fulfilled. */
  answer(reply: string): Saying | Wish
}

/** What follows when somebody replies. */
export const nextFor = <T extends Pick<Next, 'words' | 'isOpen'>>(reply: string, next: readonly T[] = []) =>
  next.find(({ words, isOpen }) =>
    words
      ? words.test(reply)
      : !smallTalkIn(reply) && !isRefusal(reply) && (isOpen || !isQuestion(reply, 'en')),
  )

/** "Something else" gets the next one. */
export const more =
  /^(?:(?:and|or|got|any|do you have|give me|tell me|make it|one) )*(?:another|more|again|next|something else|anything else|longer|others?|else|different|noch (?:ein\w*|mal|was)|otr[oa]|outr[oa]|encore|une? autre|lagi|satu lagi|isa pa|nữa)\b|^(?:i )?(?:do(?:n[’']?t| not) like|not) (?:that|this|it)\b|^(?:もう|他の|또|하나 더|다른|再|อีก|ขออีก)/iu
