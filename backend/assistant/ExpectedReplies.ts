import { type ExpectedReply, matchExpectedReply } from './AssistantReply'
import { thatWouldBeNice, yes } from './languages/yesNo'
import type { Question, ReplyContext } from './ReplyContext'

interface ReplyMatcher extends Pick<ExpectedReply, 'pattern' | 'acceptsAnything'> {
  /** All members can answer without mentioning the assistant, not only the user it asked. */
  anyoneCanAnswer?: true
}

interface ReplyHandler extends ReplyMatcher {
  run(context: ReplyContext): Promise<void> | void
}

interface AskedQuestion<E> {
  expectedReplies: E[]
  askedUserId: string
  /** "Make slides of it" refers to this topic. */
  currentTopic: string
  /** A bare "slides" refers to `currentTopic`, too. */
  isTopicImplied: boolean
  /** `order` of the message that asks. 0 if there is none. */
  order: number
  askedAt: number
}

/** Copies the replies, so that they refuse small talk and questions. */
const withoutCatchAll = <E extends ReplyMatcher>(expectedReplies: E[]) =>
  expectedReplies.map((reply) => ({ ...reply, acceptsAnything: false }))

type UserMessage = Pick<Question, 'group' | 'asker' | 'text' | 'quotedId'>

const maxAnswerLength = 60
/** In ms. After this, a short "ok" is probably meant for another member. */
const answerTimeout = 600_000

/** Older questions can't be answered by quoting them anymore. */
const maxQuestions = 1000

/**
 * The assistant's latest question and topic in each group, for understanding "yes" or "make slides of it". A question
 * can be answered once: in the next message, or later by quoting it.
 */
export class ExpectedReplies<E extends ReplyMatcher = ReplyHandler> {
  private readonly latestByGroup = new Map<string, AskedQuestion<E>>()
  private readonly questionsByMessageId = new Map<string, AskedQuestion<E>>()
  /** Questions that no message has followed yet. */
  private readonly awaitingFirstMessage = new WeakSet<AskedQuestion<E>>()

  /**
   * Sets the replies that the assistant's latest question expects, or none. Call this after the question was posted,
   * because earlier messages can't be its answer.
   */
  expect(
    {
      group,
      asker,
      answerIds = [],
      answerOrder: order = 0,
    }: Pick<Question, 'group' | 'asker' | 'answerIds' | 'answerOrder'>,
    expectedReplies: E[],
    {
      currentTopic = '',
      isTopicImplied = expectedReplies.length > 0,
    }: Partial<Pick<AskedQuestion<E>, 'currentTopic' | 'isTopicImplied'>> = {},
  ): void {
    const question = {
      expectedReplies,
      askedUserId: asker.id,
      currentTopic,
      isTopicImplied,
      order,
      askedAt: Date.now(),
    }
    for (const id of answerIds) this.questionsByMessageId.set(id, question)
    for (const id of this.questionsByMessageId.keys()) {
      if (this.questionsByMessageId.size <= maxQuestions) break
      this.questionsByMessageId.delete(id)
    }
    if (expectedReplies.length > 0) this.awaitingFirstMessage.add(question)
    // A newer question may have been posted while this answer was still streaming. Keep that one.
    if (order && order < (this.latestByGroup.get(group.id)?.order ?? 0)) return
    this.latestByGroup.set(group.id, question)
  }

  /**
   * True if the message answers the assistant's question without mentioning it. Has to see every message from a user,
   * because only the first one after a question counts. `text` is empty if it can't be an answer.
   */
  consumeUnmentionedAnswer(groupId: string, userId: string, text: string): boolean {
    const question = this.latestByGroup.get(groupId)
    // "That would be nice" may be meant for a friend, so wait for a plain "yes".
    if (!question || thatWouldBeNice.test(text)) return false
    const isFirstMessage = this.awaitingFirstMessage.delete(question)
    if (!isFirstMessage) return false
    const canBeAnswer = text && text.length <= maxAnswerLength && !/[?？]/.test(text)
    if (!canBeAnswer) return false
    const expectedReply = matchExpectedReply(text, withoutCatchAll(question.expectedReplies))
    if (!expectedReply) return false
    const wasAsked = userId === question.askedUserId || expectedReply.anyoneCanAnswer
    if (!wasAsked) return false
    const isSpecificAnswer = expectedReply.pattern !== undefined && expectedReply.pattern !== yes
    return isSpecificAnswer || Date.now() - question.askedAt < answerTimeout
  }

  /** Returns the expected reply that a message matches, if any, and the current topic. Then closes the question. */
  matchAndClear({ group, asker, text, quotedId = '' }: UserMessage) {
    const question = this.questionsByMessageId.get(quotedId) ?? this.latestByGroup.get(group.id)
    const { expectedReplies = [], askedUserId, currentTopic = '', isTopicImplied = false } = question ?? {}
    this.expect({ group, asker }, [], { currentTopic })
    // A question from a user who wasn't asked is a new question.
    const expectedReply = matchExpectedReply(
      text,
      asker.id === askedUserId ? expectedReplies : withoutCatchAll(expectedReplies),
    )
    if (question && expectedReply) question.expectedReplies = []
    /** The assistant accepts any text from this user, so even a command may be the answer. */
    const acceptsAnyText = asker.id === askedUserId && expectedReply !== undefined && !expectedReply.pattern
    return { expectedReply, acceptsAnyText, currentTopic, isTopicImplied }
  }
}
