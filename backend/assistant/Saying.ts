import { isTold } from './isTold'
import { isQuestion, smallTalkIn } from './languages/smallTalk'
import { onlyYes, yesAndMore } from './languages/yes'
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
  /** It is made, or looked up: a question is an answer, too, and what is only told is none. */
  isOpen?: boolean | undefined
  /** To what was said `plainly`. A wish is fulfilled. */
  answer(reply: string): Saying | Wish
}

/** "How about Rome?" and "Yes, Rome" say Rome, and a bare "yes" nothing: then it asks again. */
export const plainly = (reply: string) =>
  onlyYes.test(reply)
    ? ''
    : reply
        .replace(yesAndMore, '')
        .replace(
          /^(?:(?:(?:how|what|it should be|make it) )?about|maybe|perhaps|let[’']?s say)[\s,]+(.+?)[\s?]*$/is,
          '$1',
        )

/** What follows when somebody replies. */
export function nextFor<T extends Pick<Next, 'words' | 'isOpen'>>(reply: string, next: readonly T[] = []) {
  const said = plainly(reply)
  const isSubject = !said || (!smallTalkIn(said) && !isRefusal(said) && !tryAgain.test(said))
  // "How Rome was built" tells nothing, "I am late, ok?" does.
  const isOnlyTold = isTold(said) && !isQuestion(said.replace(/[?？]/g, ''), 'en')
  return next.find(({ words, isOpen }) =>
    words ? words.test(reply) : isSubject && !(isOpen ? isOnlyTold : isQuestion(said, 'en')),
  )
}

/** Said after something went wrong. "Again" alone may be a sigh. */
export const tryAgain =
  /^(?:please )?(?:(?:try|do|make)(?: it| that)? (?:again|once more)|retry|(?:again|once more) please|inténtalo (?:de nuevo|otra vez)|tente (?:de novo|outra vez)|réessaie[sz]?|versuch(?:[’']?s| es)? noch ?mal|coba lagi|cuba lagi|subukan (?:mo )?(?:ulit|muli)|thử lại(?: đi)?|もう一度(?:お願い(?:します)?|やって)|다시 (?:해|시도해) ?(?:줘|주세요|봐)|(?:再试|重试)(?:一次|一下)?|ลอง(?:ใหม่|อีกครั้ง))(?: please)?[\s\p{P}]*$/iu

/** "Something else" gets the next one. */
export const more =
  /^(?:(?:and|or|got|any|do you have|give me|tell me|make it|one) )*(?:another|more|again|next|something else|anything else|longer|others?|else|different|noch (?:ein\w*|mal|was)|otr[oa]|outr[oa]|encore|une? autre|lagi|satu lagi|isa pa|nữa)\b|^(?:i )?(?:do(?:n[’']?t| not) like|not) (?:that|this|it)\b|^(?:もう|他の|또|하나 더|다른|再|อีก|ขออีก)/iu
