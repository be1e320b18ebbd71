import type { Language } from './languages/translations'
import { findSmallTalk, says } from './languages/wordLists'
import type { Intent } from './parseRequest'

/** A reply of the assistant. If it asks something, `expectedReplies` handle the answer. */
export interface AssistantReply {
  text: string
  /** `MessagePayload.id`s of the messages that `text` quotes. */
  quotedMessageIds?: string[]
  /** Sent as a separate message, because users only see the beginning of a long one. */
  followUpQuestion?: string
  /** The first match is used. */
  expectedReplies?: ExpectedReply[]
  /** The topic that "make slides of it" refers to, if it is the next message. */
  currentTopic?: string
}

/** A list of whole answers, or a pattern. Without one, all messages match but refusals and small talk. */
export type ReplyPattern = 'yes' | 'again' | 'more' | RegExp | undefined

export interface ExpectedReply {
  pattern?: ReplyPattern
  /** `reply` has no polite phrases, so a mere "yes" is empty. A returned `Intent` is carried out. */
  respond(reply: string, language: Language): AssistantReply | Intent
}

export function matchesReply(message: string, language: Language, pattern: ReplyPattern): boolean {
  if (pattern instanceof RegExp) return pattern.test(message)
  if (pattern) return says(message, language, pattern)
  if (says(message, language, 'no') || says(message, language, 'stop')) return false
  return says(message, language, 'yes') || !findSmallTalk(message, language)
}
