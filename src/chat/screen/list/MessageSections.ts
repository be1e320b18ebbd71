import { computed, makeObservable } from 'mobx'
import type { GroupChatMessageModel } from '../../../model/message/GroupChatMessageModel'

/** Some neighbouring messages, which are drawn or left out together. */
export interface MessageSection {
  readonly key: number
  /** Oldest first. */
  readonly messages: readonly GroupChatMessageModel[]
}

const limit = 8

/**
 * Divides a growing list so that a message that comes or goes changes one section, however many there are. The others
 * remain the same objects.
 */
export class MessageSections {
  private last: readonly MessageSection[] = []
  private lastKey = 0

  constructor(
    /** Newest first. */
    private readonly source: () => readonly GroupChatMessageModel[],
  ) {
    makeObservable(this, { all: computed })
  }

  /** Oldest first. */
  get all(): readonly MessageSection[] {
    const messages = this.source().slice().reverse()
    const { last } = this
    let first = 0
    let start = 0
    while (first < last.length && isAt(messages, start, last[first]!)) start += last[first++]!.messages.length
    let end = messages.length
    let after = last.length
    while (after > first && isAt(messages, end - last[after - 1]!.messages.length, last[after - 1]!, start)) {
      end -= last[--after]!.messages.length
    }

    const changed = last.slice(first, after)
    const sections = last.slice(0, first)
    for (let at = start; at < end; at += limit) {
      const key = changed.shift()?.key ?? ++this.lastKey
      sections.push({ key, messages: messages.slice(at, Math.min(at + limit, end)) })
    }
    this.last = [...sections, ...last.slice(after)]
    return this.last
  }
}

function isAt(
  all: readonly GroupChatMessageModel[],
  start: number,
  { messages }: MessageSection,
  earliest = 0,
): boolean {
  return start >= earliest && messages.every((message, index) => message === all[start + index])
}
