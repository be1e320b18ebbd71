import { compareShallow, computed, makeObservable } from 'mobx'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'

/** Some neighbouring messages, which are drawn or left out together. */
export interface MessageSection {
  readonly key: number
  /** Its chapter's key. */
  readonly chapter: number
  /** Oldest first. */
  readonly messages: readonly GroupChatMessageModel[]
}

/** Some neighbouring sections. The browser looks at all boxes that lie side by side when one changes. */
export interface MessageChapter {
  readonly key: number
  readonly sections: readonly MessageSection[]
}

const limit = 8
const chapterLimit = 16

/**
 * Divides a growing list so that a message that comes or goes changes one section, however many there are. The others
 * remain the same objects.
 */
export class MessageSections {
  private last: readonly MessageSection[] = []
  private lastKey = 0
  private lastChapters = new Map<number, MessageChapter>()

  constructor(
    /** Newest first. */
    private readonly source: () => readonly GroupChatMessageModel[],
  ) {
    makeObservable(this, { all: computed, chapters: computed })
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
      const { key, chapter } = changed.shift() ?? this.newSection(sections, last[after])
      sections.push({ key, chapter, messages: messages.slice(at, Math.min(at + limit, end)) })
    }
    this.last = [...sections, ...last.slice(after)]
    return this.last
  }

  /** A chapter in which nothing has changed remains the same object, too. */
  get chapters(): readonly MessageChapter[] {
    const chapters: { key: number; sections: MessageSection[] }[] = []
    for (const section of this.all) {
      const current = chapters.at(-1)
      if (current?.key === section.chapter) current.sections.push(section)
      else chapters.push({ key: section.chapter, sections: [section] })
    }
    const last = this.lastChapters
    const kept = chapters.map((chapter): MessageChapter => {
      const before = last.get(chapter.key)
      return before && compareShallow(before.sections, chapter.sections) ? before : chapter
    })
    this.lastChapters = new Map(kept.map((chapter) => [chapter.key, chapter]))
    return kept
  }

  /** It goes on with the chapter before it, unless that is full and the next section begins another. */
  private newSection(before: readonly MessageSection[], next: MessageSection | undefined) {
    const key = ++this.lastKey
    const chapter = before.at(-1)?.chapter
    const hasRoom = before.filter((section) => section.chapter === chapter).length < chapterLimit
    const goesOn = chapter !== undefined && (hasRoom || next?.chapter === chapter)
    return { key, chapter: goesOn ? chapter : key }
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
