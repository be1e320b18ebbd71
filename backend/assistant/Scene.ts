import type { WireMessage } from '../../src/platform/im/protocol'
import type { Backend } from '../Backend'
import type { Group } from '../groups/Groups'
import type { MessagePayload, Person } from '../groups/MessagePayload'
import { type Language, type Phrase, say } from './languages/speech'
import { longestWord } from './stream/Telling'

export interface Question {
  group: Group
  asker: Person
  /** The back end's id of the asking message. */
  messageId: string
  /** Without the mention of the assistant. */
  text: string
  language: Language
  /** Addresses of the photos that came with it, or that it is about. */
  photos: string[]
  /** What it replies to. */
  quoted: string
}

/** What a person reads in the time between two steps of a streamed answer. */
const wordsAtOnce = 3
const stepTime = 110

/** One answer of the assistant as it is played: at a human pace, or at once for tests. */
export class Scene {
  constructor(
    readonly backend: Backend,
    readonly question: Question,
    private readonly stop: AbortSignal,
    private readonly origin: () => string,
  ) {}

  get group(): Group {
    return this.question.group
  }

  /** Ends the scene when the back end closes. */
  async pause(time: number): Promise<void> {
    const { isHurried } = this.backend.settings
    await new Promise((resolve) => setTimeout(resolve, isHurried ? 0 : time))
    this.stop.throwIfAborted()
  }

  /** In the language of the question. */
  words(phrase: Phrase, places: Record<string, string> = {}): string {
    return say(this.question.language, phrase, places)
  }

  say(payload: MessagePayload): WireMessage {
    return this.backend.groupMessages.post(this.group, payload)
  }

  notice(key: string, variables: Record<string, unknown> = {}, more: MessagePayload = {}): void {
    this.backend.groupMessages.notice(this.group, key, variables, more)
  }

  /** The asking message shows that it is being worked on. */
  async think(time = 1200): Promise<void> {
    const { groupMessages } = this.backend
    groupMessages.setLoading(this.group, this.question.messageId, true)
    try {
      await this.pause(time)
    } finally {
      groupMessages.setLoading(this.group, this.question.messageId, false)
    }
  }

  /** One message that grows word by word; a restart of the back end doesn't leave it cut off. */
  async stream(text: string, more: MessagePayload = {}): Promise<void> {
    const { groupMessages, store } = this.backend
    const unfinished = store.collection<string>('assistant.unfinished')
    const steps = text.match(new RegExp(`(\\S{1,${longestWord}}\\s*){1,${wordsAtOnce}}`, 'gu')) ?? [text]
    const message = this.say({ ...more, content: steps[0]!.trimEnd(), streaming_type: 0 })
    unfinished.put(message.id, text)
    let written = steps[0]!
    for (const step of steps.slice(1)) {
      await this.pause(stepTime)
      written += step
      groupMessages.edit(message.id, { content: written.trimEnd() })
    }
    unfinished.delete(message.id)
    this.backend.messageNotices.tellOf(message)
  }

  read(message: WireMessage): MessagePayload {
    return this.backend.groupMessages.read(message)
  }

  /** Messages carry whole addresses. */
  address(path: string): string {
    return this.origin() + path
  }
}
