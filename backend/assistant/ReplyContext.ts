import type { NoticeKey } from '../../src/model/message/isSupportedMessage'
import type { WireMessage } from '../../src/platform/im/protocol'
import type { Backend } from '../Backend'
import type { Group } from '../groups/Groups'
import type { MessagePayload, User } from '../groups/MessagePayload'
import type { Collection } from '../Store'
import { type Language, type PhraseKey, translate } from './languages/translations'
import type { Intent } from './parseIntent'
import { maxWordLength } from './stream/ProgressBuilder'

export interface Question {
  group: Group
  asker: User
  /** The back end's id of the asking message. */
  messageId: string
  /** Without the mention of the assistant. */
  text: string
  language: Language
  /** Addresses of the photos that came with it, or that it is about. */
  photos: string[]
  /** What it replies to. */
  quoted: string
  /** The back end's id of that message. */
  quotedId?: string | undefined
  /** Those of the messages that answer it. */
  answerIds?: string[]
  /** Where the last of them stands in the conversation. */
  answerOrder?: number
  /** The title of a report, slides or news that were shared. */
  shared?: string
  /** The name of a file that came with it. */
  file?: string
  /** Not said to the assistant, but right behind its question; or it came with something that people send to friends. */
  isOverheard?: boolean
  /** What it comes to, where that isn't clear from its words alone. */
  wish?: Intent | undefined
}

/** A question that the assistant thinks about: after a restart it begins anew. */
export interface OpenQuestion extends Omit<Question, 'group' | 'asker'> {
  groupId: string
  userId: string
}

/** The question was called off while the assistant thought about it. */
export class QuestionCanceled extends Error {}

/** Until a message says so, phones take 「…」 at its start for markup. */
export const streamingFinished = { streaming_type: 1 }

/** What a person reads in the time between two steps of a streamed answer. */
const wordsPerStep = 3
const stepDelay = 110

/** One answer of the assistant as it is played: at a human pace, or at once for tests. */
export class ReplyContext {
  constructor(
    readonly backend: Backend,
    readonly question: Question,
    private readonly closingSignal: AbortSignal,
    private readonly getOrigin: () => string,
  ) {}

  private get openQuestions(): Collection<OpenQuestion> {
    return this.backend.store.collection('assistant.questions')
  }

  get group(): Group {
    return this.question.group
  }

  /** Ends the scene when the back end closes. */
  async delay(time: number): Promise<void> {
    const { skipsDelays } = this.backend.settings
    await new Promise((resolve) => setTimeout(resolve, skipsDelays ? 0 : time))
    this.closingSignal.throwIfAborted()
  }

  /** In the language of the question. */
  translate(phrase: PhraseKey, places: Record<string, string> = {}): string {
    return translate(this.question.language, phrase, places)
  }

  /** The first thing that is said ends the question; what is still owed after it has to be written down with it. */
  postMessage(payload: MessagePayload): WireMessage {
    return this.backend.store.transaction(() => {
      this.openQuestions.delete(this.question.messageId)
      const message = this.backend.groupMessages.post(this.group, payload)
      this.question.answerIds = [...(this.question.answerIds ?? []), this.readPayload(message).id!]
      this.question.answerOrder = message.order
      return message
    })
  }

  postNotice(key: NoticeKey, variables: Record<string, unknown> = {}, more?: MessagePayload): void {
    this.backend.groupMessages.postNotice(this.group, key, variables, more)
  }

  /** The asking message shows that it is being worked on. */
  async showThinking(time = 1200, wish?: Intent): Promise<void> {
    const { groupMessages, groups } = this.backend
    const { group, asker, ...question } = this.question
    const open = { ...question, groupId: group.id, userId: asker.id, ...(wish && { wish }) }
    this.openQuestions.put(question.messageId, open)
    groupMessages.setLoading(group, question.messageId, true)
    try {
      await this.delay(time)
    } finally {
      if (groups.byId(group.id)) groupMessages.setLoading(group, question.messageId, false)
    }
    if (!this.openQuestions.get(question.messageId)) throw new QuestionCanceled()
  }

  /** One message that grows word by word; a restart of the back end doesn't leave it cut off. */
  async streamMessage(text: string, more: MessagePayload = {}): Promise<void> {
    const { groupMessages, store } = this.backend
    const unfinished = store.collection<string>('assistant.unfinished')
    const steps = text.match(new RegExp(`(\\S{1,${maxWordLength}}\\s*){1,${wordsPerStep}}`, 'gu')) ?? [text]
    const message = store.transaction(() => {
      const begun = this.postMessage({ ...more, content: steps[0]!.trimEnd(), streaming_type: 0 })
      unfinished.put(begun.id, text)
      return begun
    })
    let written = steps[0]!
    for (const step of steps.slice(1)) {
      await this.delay(stepDelay)
      written += step
      groupMessages.edit(message.id, { content: written.trimEnd() })
    }
    groupMessages.edit(message.id, streamingFinished)
    unfinished.delete(message.id)
    this.backend.messageNotifications.notify(message)
  }

  /** To whoever still waits for an answer. */
  postFailure(): void {
    if (!this.openQuestions.get(this.question.messageId)) return
    this.postMessage({ content: this.translate('failed'), ...streamingFinished })
  }

  /** What a task keeps of the question that it comes from. */
  taskDetails() {
    const { group, asker, messageId: questionId, language } = this.question
    return { groupId: group.id, userId: asker.id, questionId, language, origin: this.getOrigin() }
  }

  readPayload(message: WireMessage): MessagePayload {
    return this.backend.groupMessages.parsePayload(message)
  }

  /** Messages carry whole addresses. */
  absoluteUrl(path: string): string {
    return this.getOrigin() + path
  }
}
