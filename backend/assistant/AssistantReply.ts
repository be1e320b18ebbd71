import { extractTopic } from './extractTopic'
import { detectSmallTalk, isQuestion } from './languages/detectSmallTalk'
import type { Language } from './languages/translations'
import { no, type TextMatcher, yes } from './languages/yesNo'
import type { Intent } from './parseIntent'

/** What the assistant says, and what it makes of the answer when it has asked something. */
export interface AssistantReply {
  text: string
  /** In a message of its own: of a long one people see the beginning. */
  followUpQuestion?: string
  /** The first that fits. */
  expectedReplies?: ExpectedReply[]
  /** What "make slides of it" is about then. */
  currentTopic?: string
  /** "Slides" alone is about the subject, too. True by default, if there is a subject. */
  isTopicImplied?: boolean
}

export interface ExpectedReply {
  /** The answers that are meant; without it, all that are no small talk or questions. */
  pattern?: TextMatcher | undefined
  /** Whatever they say is the answer, as it is. */
  acceptsAnything?: boolean | undefined
  /** To what was said `plainly`. A wish is fulfilled. */
  respond(reply: string, language: Language): AssistantReply | Intent
}

const leadingClause = /^([^,.!、，。！]+)[,.!、，。！]+\s*(?=\S)/

/** Reduces "How about Rome?" and "Yes, Rome" to "Rome", and a bare "yes" to nothing: then the assistant asks again. */
export function stripReplyFiller(reply: string): string {
  if (yes.test(reply)) return ''
  const said = reply.replace(leadingClause, (all, first) => (yes.test(first) || no.test(first) ? '' : all))
  return extractTopic(
    said.replace(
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

/** What follows when somebody replies. */
export function matchExpectedReply<T extends Pick<ExpectedReply, 'pattern' | 'acceptsAnything'>>(
  reply: string,
  next: readonly T[] = [],
) {
  const said = stripReplyFiller(reply)
  const talk = said === '' ? undefined : detectSmallTalk(said)
  // Whoever doesn't want to live gets help, and no slides about it.
  const isRefused = no.test(reply) || stopPattern.test(reply.trim()) || talk === 'crisis'
  const isTalk = said !== '' && (isQuestion(said, 'en') || talk !== undefined)
  return next.find(({ pattern, acceptsAnything }) =>
    pattern ? pattern.test(reply) : !isRefused && (acceptsAnything || !isTalk),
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

/** Said after something went wrong. "Again" alone may be a sigh. */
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
/** Where words are written together. */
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

/** "Something else" gets the next one. "再见" and "encore merci" only begin like that. */
export const moreRequest: TextMatcher = {
  test: (reply) => moreRequestPattern.test(reply) && detectSmallTalk(reply, true) === undefined,
}
