import { isQuestion, smallTalkIn } from './languages/smallTalk'
import type { Language } from './languages/speech'
import { no, type Words, yes } from './languages/yes'
import { topicIn } from './topicIn'
import type { Wish } from './wishes'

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
  /** The answers that are meant; without it, all that are no small talk or questions. */
  words?: Words | undefined
  /** Whatever they say is the answer, as it is. */
  isOpen?: boolean | undefined
  /** To what was said `plainly`. A wish is fulfilled. */
  answer(reply: string, language: Language): Saying | Wish
}

const firstWords = /^([^,.!、，。！]+)[,.!、，。！]+\s*(?=\S)/

/** Reduces "How about Rome?" and "Yes, Rome" to "Rome", and a bare "yes" to nothing: then the assistant asks again. */
export function plainly(reply: string): string {
  if (yes.test(reply)) return ''
  const said = reply.replace(firstWords, (all, first) => (yes.test(first) || no.test(first) ? '' : all))
  return topicIn(
    said.replace(
      /^(?:(?:yes|maybe|perhaps|let[’']?s say|it should be|make it|(?:(?:how|what) )?about)[\s,]+)+/i,
      '',
    ),
  )
}

export const stopping =
  /^[¡\s]*(?:please |no, )?(?:cancel|stop|abort|never ?mind|para|parar|detente|cancela|cancelar|arrête|annule|stopp?|abbrechen|pare|berhenti|hentikan|batal|itigil|dừng(?: lại)?|hủy|やめて|中止|キャンセル|止めて|그만|취소|멈춰|停|停止|取消|หยุด|ยกเลิก)(?:ください| (?:it|that|the task|this|everything))?(?:,? please)?[\s.!。！]*$/iu

/** What follows when somebody replies. */
export function nextFor<T extends Pick<Next, 'words' | 'isOpen'>>(reply: string, next: readonly T[] = []) {
  const said = plainly(reply)
  const isRefused = no.test(reply) || stopping.test(reply.trim())
  const isTalk = said !== '' && (isQuestion(said, 'en') || smallTalkIn(said) !== undefined)
  return next.find(({ words, isOpen }) => (words ? words.test(reply) : !isRefused && (isOpen || !isTalk)))
}

/** Said after something went wrong. "Again" alone may be a sigh. */
export const tryAgain =
  /^(?:please )?(?:(?:try|do|make)(?: it| that)? (?:again|once more)|retry|(?:again|once more) please|inténtalo (?:de nuevo|otra vez)|tente (?:de novo|outra vez)|réessaie[sz]?|versuch(?:[’']?s| es)? noch ?mal|coba lagi|cuba lagi|subukan (?:mo )?(?:ulit|muli)|thử lại(?: đi)?|もう一度(?:お願い(?:します)?|やって)|다시 (?:해|시도해) ?(?:줘|주세요|봐)|(?:再试|重试)(?:一次|一下)?|ลอง(?:ใหม่|อีกครั้ง))(?: please)?[\s\p{P}]*$/iu

/** "Something else" gets the next one. */
export const more =
  /^(?:(?:and|or|got|any|do you have|give me|tell me|make it|one) )*(?:another|more|again|next|something else|anything else|longer|others?|else|different|noch (?:ein\w*|mal|was)|otr[oa]|outr[oa]|encore|une? autre|lagi|satu lagi|isa pa|nữa)\b|^(?:i )?(?:do(?:n[’']?t| not) like|not) (?:that|this|it)\b|^(?:もう|他の|또|하나 더|다른|再|อีก|ขออีก)/iu
