import { compareShallow, computed, makeObservable } from 'mobx'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'

/** A few consecutive messages, which are rendered or left out together. */
export interface MessageSection {
  readonly key: number
  /** Key of the group that the section belongs to. */
  readonly groupKey: number
  /** Oldest first. */
  readonly messages: readonly GroupChatMessageModel[]
}

/** Several consecutive sections. Grouped because browsers check all siblings when one of them changes. */
export interface MessageSectionGroup {
  readonly key: number
  readonly sections: readonly MessageSection[]
}

const maxMessagesPerSection = 8
const maxSectionsPerGroup = 16

/**
 * Divides the messages into sections for virtualization. A new or removed message changes only one section, and all
 * others stay the same objects.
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
    // Skip the sections that are unchanged at the start, and then those at the end.
    let changedFrom = 0
    let start = 0
    while (changedFrom < previousSections.length) {
      const section = previousSections[changedFrom]!
      if (!containsSectionAt(messages, start, section)) break
      start += section.messages.length
      changedFrom++
    }
    let end = messages.length
    let changedTo = previousSections.length
    while (changedTo > changedFrom) {
      const section = previousSections[changedTo - 1]!
      const sectionStart = end - section.messages.length
      if (!containsSectionAt(messages, sectionStart, section, start)) break
      end = sectionStart
      changedTo--
    }

    // Divide the messages in between again. The new sections reuse the keys of those that they replace.
    const replacedSections = previousSections.slice(changedFrom, changedTo)
    const sections = previousSections.slice(0, changedFrom)
    for (let at = start; at < end; at += maxMessagesPerSection) {
      const { key, groupKey } =
        replacedSections.shift() ?? this.newSection(sections, previousSections[changedTo])
      sections.push({
        key,
        groupKey,
        messages: messages.slice(at, Math.min(at + maxMessagesPerSection, end)),
      })
    }
    this.previousSections = [...sections, ...previousSections.slice(changedTo)]
    return this.previousSections
  }

  /** Unchanged groups stay the same objects, too. */
  get sectionGroups(): readonly MessageSectionGroup[] {
    const groups: { key: number; sections: MessageSection[] }[] = []
    for (const section of this.allSections) {
      const current = groups.at(-1)
      if (current?.key === section.groupKey) current.sections.push(section)
      else groups.push({ key: section.groupKey, sections: [section] })
    }
    const previousGroups = this.previousGroups
    const stableGroups = groups.map((group): MessageSectionGroup => {
      const previousGroup = previousGroups.get(group.key)
      return previousGroup && compareShallow(previousGroup.sections, group.sections) ? previousGroup : group
    })
    this.previousGroups = new Map(stableGroups.map((group) => [group.key, group]))
    return stableGroups
  }

  /** Adds the section to the group before it, unless that group is full and the next section belongs to another one. */
  private newSection(sectionsBefore: readonly MessageSection[], nextSection: MessageSection | undefined) {
    const key = ++this.lastKey
    const previousGroupKey = sectionsBefore.at(-1)?.groupKey
    const hasRoom =
      sectionsBefore.filter((section) => section.groupKey === previousGroupKey).length < maxSectionsPerGroup
    const joinsPreviousGroup =
      previousGroupKey !== undefined && (hasRoom || nextSection?.groupKey === previousGroupKey)
    return { key, groupKey: joinsPreviousGroup ? previousGroupKey : key }
  }
}

function containsSectionAt(
  all: readonly GroupChatMessageModel[],
  start: number,
  { messages }: MessageSection,
  minStart = 0,
): boolean {
  return start >= minStart && messages.every((message, index) => message === all[start + index])
}
