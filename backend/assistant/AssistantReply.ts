import { detectSmallTalk, isQuestion } from './languages/detectSmallTalk'
import type { Language } from './languages/translations'
import { no, type TextMatcher, yes } from './languages/yesNo'
import { normalizeTopic } from './normalizeTopic'
import type { Intent } from './parseIntent'

/** A reply of the assistant. If it asks something, `expectedReplies` handle the answer. */
export interface AssistantReply {
  text: string
  /** Sent as a separate message, because users only see the beginning of a long one. */
  followUpQuestion?: string
  /** The first match is used. */
  expectedReplies?: ExpectedReply[]
  /** The topic that "make slides of it" refers to after this reply. */
  currentTopic?: string
  /** A bare "slides" refers to `currentTopic`, too. True by default if there is a topic. */
  isTopicImplied?: boolean
}

export interface ExpectedReply {
  /** Without a pattern, everything but small talk and questions matches. */
  pattern?: TextMatcher | undefined
  /** Accepts small talk and questions as well. */
  acceptsAnything?: boolean | undefined
  /** `reply` has been through `extractAnswer`. A returned `Intent` is carried out. */
  respond(reply: string, language: Language): AssistantReply | Intent
}

const leadingClause = /^([^,.!、，。！]+)[,.!、，。！]+\s*(?=\S)/

/**
 * Reduces "How about Rome?" and "Yes, Rome" to "Rome", and a bare "yes" to an empty text, so that the assistant asks
 * again.
 */
export function extractAnswer(reply: string): string {
  if (yes.test(reply)) return ''
  const text = reply.replace(leadingClause, (match, clause) =>
    yes.test(clause) || no.test(clause) ? '' : match,
  )
  return normalizeTopic(
    text.replace(
      /^(?:(?:yes|maybe|perhaps|let[’']?s say|it should be|make it|(?:(?:how|what) )?about)[\s,]+)+/i,
      '',
    ),
  )
}

const stopPhrases = [
  'cancel|stop|abort|never ?mind',
  '(?:ya(?: no,?)? )?(?:p[aá]r[aá](?:le)?(?: ya)?|canc[eé]la(?:lo)?)(?:,? por favor)?|ya basta|detente',
  '(?:pode )?(?:parar|cancelar)|(?:para|cancela) (?:aí|(?:com )?isso)|deixa pra lá|chega',
  '(?:stop,? )?(?:stop|arrête[rz]?|annule[rz]?)(?: tout| ça)?(?:,? stp)?|laisse tomber',
  'stopp?(?: mal| bitte|,? (?:das )?reicht)*|abbrechen|abbruch|brich(?: es| das)? ab|hör(?: bitte)? auf|lass (?:es|das)(?: sein)?|halt',
  'pare|berhenti|hentikan|(?:batal(?:kan|in)?|(?:ga|n?gg?ak|tidak) jadi)(?: (?:aja|deh))*|(?:ga|n?gg?ak|tidak|tak) jadi|udah (?:stop|cukup)',
  '(?:i?tigil|i?hinto|stop|cancel)(?: mo)?(?: (?:na|muna))*|tama na(?: yan)?|(?:hu)?wag (?:mo )?na(?:ng)? ituloy',
  '(?:thôi )?(?:(?:dừng|ngừng|ngưng)(?: (?:lại|đi|giùm|dùm|mình|cái|nha|nhé))*(?:,? (?:khỏi|không) (?:cần|làm) nữa)?|(?:khỏi|đừng) làm nữa)|h(?:ủy|uỷ)(?: đi)?',
  '(?:(?:หยุด|ยกเลิก)(?:ก่อน|เลย|ได้แล้ว|ๆ)*|พอ(?:แล้ว|ก่อน)ๆ?|ไม่(?:ต้องทำ|เอา)แล้ว)(?:นะ|ครับ|ค่ะ)?',
  '(?:やっぱり?|もう)?(?:やめて|止めて|とめて|ストップ|(?:中止|キャンセル)(?:して|で)?)',
  '(?:아니다?,? )?(?:(?:그만|취소|중단|중지)(?: ?해)?|멈춰)(?: ?(?:줘|주세요))?요?|스톱',
  '(?:(?:先?停(?:止|下来?|一下)?|暂停|取消|算了|等等(?=.)|先?(?:别|不[用要]?)(?:[做画写查搜弄搞]|生成)了)吧?[，！ ]?)+',
].join('|')

export const stopPattern = new RegExp(
  `^[¡\\s]*(?:(?:please|no|ok(?:ay)?|wait|never ?mind),? )*(?:${stopPhrases})(?:ください| (?:it|that|the task|this|everything|lah?|dulu|s?aja|dong))?(?:,? please)?[\\s.!。！]*$`,
  'iu',
)

/** Finds the first expected reply that matches. */
export function matchExpectedReply<T extends Pick<ExpectedReply, 'pattern' | 'acceptsAnything'>>(
  reply: string,
  expectedReplies: readonly T[] = [],
) {
  const text = extractAnswer(reply)
  const isOnlyFiller = text === ''
  const smallTalk = isOnlyFiller ? undefined : detectSmallTalk(text)
  // Suicidal thoughts get help, not slides about them.
  const isRefused = no.test(reply) || stopPattern.test(reply.trim()) || smallTalk === 'crisis'
  const isSmallTalkOrQuestion = !isOnlyFiller && (isQuestion(text, 'en') || smallTalk !== undefined)
  return expectedReplies.find(({ pattern, acceptsAnything }) =>
    pattern ? pattern.test(reply) : !isRefused && (acceptsAnything || !isSmallTalkOrQuestion),
  )
}

const retryPhrases = [
  '(?:try|do|make)(?: it| that)? (?:again|once more)|retry|(?:again|once more) please',
  'inténtalo (?:de nuevo|otra vez)',
  '(?:tent[ae]|faz|faça) (?:de novo|outra vez|novamente)',
  'réessaie[sz]?',
  "(?:versuch|probier|mach)(?:[’']?s| es| das)? (?:bitte )?noch ?(?:ein)?mal|noch ?(?:ein)?mal bitte",
  '(?:coba|cuba|buat) (?:lagi|semula|sekali lagi)(?: dong| ya)?|sekali lagi|ulangi',
  '(?:subukan|try) (?:mo )?(?:ulit|muli)|ulitin mo',
  'thử lại(?: đi)?',
  '(?:ลอง|ทำ|ขอ)(?:ใหม่|อีกครั้ง|อีกที|อีกรอบ)+(?:หน่อย|ดิ|นะ)?',
  'もう一度(?:お願い(?:します)?|やって)',
  '다시 (?:해|시도해|만들어|써) ?(?:줘|주세요|봐)|한 ?번 더(?: 해 ?(?:줘|주세요))?',
  '(?:再试|重试|再来|重来|重新?[做画写])(?:一次|一下|一遍)?',
].join('|')

/** Matches "try again", said after a failure. But not a bare "again", which may be a sigh. */
export const retryPattern = new RegExp(`^(?:please )?(?:${retryPhrases})(?: please)?[\\s\\p{P}]*$`, 'iu')

const morePhrases = [
  'another|more|again|next|something else|anything else|longer|others?|else|different',
  'otr[oa]',
  '(?:(?:conta|manda) )?(?:outr[oa]|mais uma?)',
  'encore|une? autre',
  'noch (?:ein\\w*|mal|was)',
  // "Lagi ngapain" asks what somebody is up to.
  '(?:ada |satu |sekali )?lagi(?=(?: (?:dong|donk|ya|yuk|deh|lah?))*\\P{L}*$)|yang lain',
  'isa pa',
  'nữa',
].join('|')
/** For languages without spaces between words. */
const unspacedMorePhrases = [
  '(?:เอา|ขอ|มี|เล่า)?อีก',
  // But not "もう寝る", "또 봐" or "再见", which say goodbye.
  'もう(?:一|ひと|いっ|1)|もっと|他の',
  '또(?! ?[봐만])|하나만? 더|더 해|다른',
  '再(?!见|聊)|换一?[个张]|还有[吗呢]',
].join('|')

const moreRequestPattern = new RegExp(
  `^(?:(?:and|or|got|any|do you have|give me|tell me|make it|one) )*(?:${morePhrases})\\b|^(?:i )?(?:do(?:n[’']?t| not) like|not) (?:that|this|it)\\b|^(?:${unspacedMorePhrases})`,
  'iu',
)

/**
 * Matches requests for an alternative, like "something else", but not small talk that begins with the same words, such
 * as "再见" and "encore merci".
 */
export const moreRequest: TextMatcher = {
  test: (reply) => moreRequestPattern.test(reply) && detectSmallTalk(reply, true) === undefined,
}
