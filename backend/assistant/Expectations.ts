import { pleasedOnly, yes } from './languages/yes'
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
  /** "Slides" alone is about the subject. */
  isOffered: boolean
  /** Of the message that asks; 0 where none does. */
  order: number
  time: number
}

/** Small talk and questions are no answer to them. */
const closed = <E extends Expected>(expected: E[]) => expected.map((each) => ({ ...each, isOpen: false }))

type Remark = Pick<Question, 'group' | 'asker' | 'text' | 'quotedId'>

const longestAnswer = 60
/** Later they are back with their friends. */
const answerTime = 600_000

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
  /** Those after which nobody has said anything yet. */
  private readonly silent = new WeakSet<Asked<E>>()

  /**
   * Only once the question stands there: what people say before it is no answer. `subject` is what was spoken of: "make
   * slides of it".
   */
  expect(
    {
      group,
      asker,
      answerIds = [],
      answerOrder: order = 0,
    }: Pick<Question, 'group' | 'asker' | 'answerIds' | 'answerOrder'>,
    expected: E[],
    subject = '',
    isOffered = expected.length > 0,
  ): void {
    const asked = { expected, askedId: asker.id, subject, isOffered, order, time: Date.now() }
    for (const id of answerIds) this.questions.set(id, asked)
    for (const id of this.questions.keys()) {
      if (this.questions.size <= mostQuestions) break
      this.questions.delete(id)
    }
    if (expected.length > 0) this.silent.add(asked)
    // While a long answer was written, something else may have been asked below it.
    if (order && order < (this.groups.get(group.id)?.order ?? 0)) return
    this.groups.set(group.id, asked)
  }

  /**
   * Right after a question whoever was asked just answers, without a mention. What else they say is meant for their
   * friends. Called with each message of a person, the `text` of which is empty when it can be no answer: it may be what
   * the next one answers.
   */
  isAnswer(groupId: string, userId: string, text: string): boolean {
    const asked = this.groups.get(groupId)
    // Whoever meant the assistant says "yes" next.
    if (!asked || pleasedOnly.test(text) || !this.silent.delete(asked)) return false
    if (!text || text.length > longestAnswer || /[?？]/.test(text)) return false
    const answered = nextFor(text, closed(asked.expected))
    if (!answered || (userId !== asked.askedId && !answered.isForAll)) return false
    const isDistinct = answered.words !== undefined && answered.words !== yes
    return isDistinct || Date.now() - asked.time < answerTime
  }

  take({ group, asker, text, quotedId = '' }: Remark) {
    const asked = this.questions.get(quotedId) ?? this.groups.get(group.id)
    const { expected = [], askedId, subject = '', isOffered = false } = asked ?? {}
    this.expect({ group, asker }, [], subject)
    // What somebody else asks is a question of their own.
    const expectation = nextFor(text, asker.id === askedId ? expected : closed(expected))
    if (asked && expectation) asked.expected = []
    /** Whatever they say may be meant as the answer. */
    const isOpen = asker.id === askedId && expectation !== undefined && !expectation.words
    return { expectation, isOpen, subject, isOffered }
  }
}
