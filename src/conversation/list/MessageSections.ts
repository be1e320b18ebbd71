import { compareShallow, computed, makeObservable } from 'mobx'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'

/** Some neighbouring messages, which are drawn or left out together. */
export interface MessageSection {
  readonly key: number
  /** Its chapter's key. */
  readonly groupKey: number
  /** Oldest first. */
  readonly messages: readonly GroupChatMessageModel[]
}

/** Some neighbouring sections. The browser looks at all boxes that lie side by side when one changes. */
export interface MessageSectionGroup {
  readonly key: number
  readonly sections: readonly MessageSection[]
}

const maxMessagesPerSection = 8
const maxSectionsPerGroup = 16

/**
 * Divides a growing list so that a message that comes or goes changes one section, however many there are. The others
 * remain the same objects.
 */
export class MessageSections {
  private previousSections: readonly MessageSection[] = []
  private lastKey = 0
  private previousGroups = new Map<number, MessageSectionGroup>()

  constructor(
    /** Newest first. */
    private readonly getMessages: () => readonly GroupChatMessageModel[],
  ) {
    makeObservable(this, { allSections: computed, sectionGroups: computed })
  }

  /** Oldest first. */
  get allSections(): readonly MessageSection[] {
    const messages = this.getMessages().slice().reverse()
    const { previousSections } = this
    let first = 0
    let start = 0
    while (first < previousSections.length && containsSectionAt(messages, start, previousSections[first]!))
      start += previousSections[first++]!.messages.length
    let end = messages.length
    let after = previousSections.length
    while (
      after > first &&
      containsSectionAt(
        messages,
        end - previousSections[after - 1]!.messages.length,
        previousSections[after - 1]!,
        start,
      )
    ) {
      end -= previousSections[--after]!.messages.length
    }

    const changed = previousSections.slice(first, after)
    const sections = previousSections.slice(0, first)
    for (let at = start; at < end; at += maxMessagesPerSection) {
      const { key, groupKey } = changed.shift() ?? this.newSection(sections, previousSections[after])
      sections.push({
        key,
        groupKey,
        messages: messages.slice(at, Math.min(at + maxMessagesPerSection, end)),
      })
    }
    this.previousSections = [...sections, ...previousSections.slice(after)]
    return this.previousSections
  }

  /** A chapter in which nothing has changed remains the same object, too. */
  get sectionGroups(): readonly MessageSectionGroup[] {
    const chapters: { key: number; sections: MessageSection[] }[] = []
    for (const section of this.allSections) {
      const current = chapters.at(-1)
      if (current?.key === section.groupKey) current.sections.push(section)
      else chapters.push({ key: section.groupKey, sections: [section] })
    }
    const last = this.previousGroups
    const kept = chapters.map((chapter): MessageSectionGroup => {
      const before = last.get(chapter.key)
      return before && compareShallow(before.sections, chapter.sections) ? before : chapter
    })
    this.previousGroups = new Map(kept.map((chapter) => [chapter.key, chapter]))
    return kept
  }

  /** It goes on with the chapter before it, unless that is full and the next section begins another. */
  private newSection(before: readonly MessageSection[], next: MessageSection | undefined) {
    const key = ++this.lastKey
    const chapter = before.at(-1)?.groupKey
    const hasRoom = before.filter((section) => section.groupKey === chapter).length < maxSectionsPerGroup
    const goesOn = chapter !== undefined && (hasRoom || next?.groupKey === chapter)
    return { key, groupKey: goesOn ? chapter : key }
  }
}

function containsSectionAt(
  all: readonly GroupChatMessageModel[],
  start: number,
  { messages }: MessageSection,
  earliest = 0,
): boolean {
  return start >= earliest && messages.every((message, index) => message === all[start + index])
}
