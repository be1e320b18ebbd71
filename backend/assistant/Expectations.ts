import { type Next, nextFor } from './Saying'
import type { Question, Scene } from './Scene'

interface Expected extends Pick<Next, 'words' | 'isOpen'> {
  /** Anybody's answer needs no mention. */
  isForAll?: true
}

interface Expectation extends Expected {
  play(scene: Scene): Promise<void> | void
}

interface Asked<E> {
  expected: E[]
  askedId: string
  subject: string
}

/** A question is no answer to them. */
const closed = <E extends Expected>(expected: E[]) => expected.map((each) => ({ ...each, isOpen: false }))

type Remark = Pick<Question, 'group' | 'asker' | 'text' | 'quotedId'>

const surely =
  'yes|yeah|yep|yup|sure|do it|do that|go ahead|go for it|of course|absolutely|definitely|sí|claro|hazlo|búscalo|oui|volontiers|vas-y|bien sûr|avec plaisir|ja|jo|gerne?|klar|mach (?:das|mal)|sim|ya|iya|oo|opo|sige|có|vâng|ừ|はい|うん|ぜひ|네|예|응|是的|好的|嗯|ใช่'
/** These begin much else: "great, I will bring the wine". */
const maybe =
  "please|ok(?:ay)?|sounds good|great|why not|si|por favor|vale|dale|d[’']accord|bitte|pode|quero|boleh|mau|tolong|được"
const besides = "zorvi|now|then|so|gut|nhé|đi|po|dong|s[’']il te plaît"
const thanks = 'thanks?|thank you|danke|gracias|obrigad[oa]|merci|salamat|makasih|terima kasih'

const only = (first: string, others: string) => `(?:${first})(?:\\P{L}+(?:${others}))*\\P{L}*$`
/** In languages that leave no space between words. */
const unspaced =
  '(?:はい|うん|ぜひ|お願い|いい|です|します|作って|ください|ね|よ|네|예|응|그래|좋아|좋습니다|부탁|해|줘|드려|합니다|요|好|可以|行|要|是|的|嗯|啊|吧|请|ได้|ใช่|เอา|ตกลง|ดี|เลย|ครับ|ค่ะ|นะ|[^\\p{L}\\p{M}])+$'

/** "Great, thanks" is none. */
const nothingButYes = new RegExp(
  `^(?:${only(surely, `${surely}|${maybe}|${besides}|${thanks}`)}|${only(maybe, `${surely}|${maybe}|${besides}`)}|👍|👌|(?=.*\\p{L})${unspaced})`,
  'isu',
)

/** Said to the assistant: more may follow, "yes, and with prices". */
export const yes = new RegExp(`^(?:${surely})(?!\\p{L})|${nothingButYes.source}`, 'isu')

const longestAnswer = 60

/** Of those questions that somebody may still quote. */
const mostQuestions = 1000

/**
 * What the assistant has asked a group, so that "yes" means something, and what they speak of. The next message that is
 * no answer forgets the question, unless it is quoted later. Each is answered once.
 */
export class Expectations<E extends Expected = Expectation> {
  private readonly groups = new Map<string, Asked<E>>()
  /** By the messages that ask. */
  private readonly questions = new Map<string, Asked<E>>()
  /** Those in which nobody has said anything since. */
  private readonly silent = new Set<string>()

  /**
   * Only once the question stands there: what people say before it is no answer. `subject` is what was spoken of: "make
   * slides of it".
   */
  expect(
    { group, asker, answerIds = [] }: Pick<Question, 'group' | 'asker' | 'answerIds'>,
    expected: E[],
    subject = '',
  ): void {
    const asked = { expected, askedId: asker.id, subject }
    this.groups.set(group.id, asked)
    if (expected.length > 0) this.silent.add(group.id)
    else this.silent.delete(group.id)
    for (const id of answerIds) this.questions.set(id, asked)
    for (const id of this.questions.keys()) {
      if (this.questions.size <= mostQuestions) break
      this.questions.delete(id)
    }
  }

  /**
   * Right after a question whoever was asked just answers, without a mention. What else they say is meant for their
   * friends. Called with each message of a person, the `text` of which is empty when it can be no answer: it may be what
   * the next one answers.
   */
  isAnswer(groupId: string, userId: string, text: string): boolean {
    const isNext = this.silent.delete(groupId)
    if (!isNext || !text || text.length > longestAnswer || /[?？]/.test(text)) return false
    const { expected, askedId } = this.groups.get(groupId)!
    const answered = nextFor(text, closed(expected))
    if (!answered || (userId !== askedId && !answered.isForAll)) return false
    return answered.words !== yes || nothingButYes.test(text)
  }

  take({ group, asker, text, quotedId = '' }: Remark) {
    const asked = this.questions.get(quotedId) ?? this.groups.get(group.id)
    const { expected = [], askedId, subject = '' } = asked ?? {}
    this.groups.set(group.id, { expected: [], askedId: asker.id, subject })
    this.silent.delete(group.id)
    // What somebody else asks is a question of their own.
    const expectation = nextFor(text, asker.id === askedId ? expected : closed(expected))
    if (expectation) asked!.expected = []
    return { expectation, subject, isAsked: expected.length > 0 }
  }
}
