import { compareShallow, computed, makeObservable } from 'mobx'
import type { GroupChatMessageModel } from '../../model/message/GroupChatMessageModel'

/** A few consecutive messages, which are rendered or left out together. */
export interface MessageChunk {
  readonly key: number
  /** Key of the group that the chunk belongs to. */
  readonly groupKey: number
  /** Oldest first. */
  readonly messages: readonly GroupChatMessageModel[]
}

/** Several consecutive chunks. Grouped because browsers check all siblings when one of them changes. */
export interface MessageChunkGroup {
  readonly key: number
  readonly chunks: readonly MessageChunk[]
}

const maxMessagesPerChunk = 8
const maxChunksPerGroup = 16

/**
 * Divides the messages into chunks for virtualization. A new or removed message changes only one chunk, and all
 * others stay the same objects.
 */
export class MessageChunks {
  private previousChunks: readonly MessageChunk[] = []
  private lastKey = 0
  private previousGroups = new Map<number, MessageChunkGroup>()

  constructor(
    /** Newest first. */
    private readonly getMessages: () => readonly GroupChatMessageModel[],
  ) {
    makeObservable(this, { allChunks: computed, chunkGroups: computed })
  }

  /** Oldest first. */
  get allChunks(): readonly MessageChunk[] {
    const messages = this.getMessages().slice().reverse()
    const { previousChunks } = this
    // Skip the chunks that are unchanged at the start, and then those at the end.
    let changedFrom = 0
    let start = 0
    while (changedFrom < previousChunks.length) {
      const chunk = previousChunks[changedFrom]!
      if (!containsChunkAt(messages, start, chunk)) break
      start += chunk.messages.length
      changedFrom++
    }
    let end = messages.length
    let changedTo = previousChunks.length
    while (changedTo > changedFrom) {
      const chunk = previousChunks[changedTo - 1]!
      const chunkStart = end - chunk.messages.length
      if (!containsChunkAt(messages, chunkStart, chunk, start)) break
      end = chunkStart
      changedTo--
    }

    // Divide the messages in between again. The new chunks reuse the keys of those that they replace.
    const replacedChunks = previousChunks.slice(changedFrom, changedTo)
    const chunks = previousChunks.slice(0, changedFrom)
    for (let at = start; at < end; at += maxMessagesPerChunk) {
      const { key, groupKey } = replacedChunks.shift() ?? this.newChunk(chunks, previousChunks[changedTo])
      chunks.push({
        key,
        groupKey,
        messages: messages.slice(at, Math.min(at + maxMessagesPerChunk, end)),
      })
    }
    this.previousChunks = [...chunks, ...previousChunks.slice(changedTo)]
    return this.previousChunks
  }

  /** Unchanged groups stay the same objects, too. */
  get chunkGroups(): readonly MessageChunkGroup[] {
    const groups: { key: number; chunks: MessageChunk[] }[] = []
    for (const chunk of this.allChunks) {
      const current = groups.at(-1)
      if (current?.key === chunk.groupKey) current.chunks.push(chunk)
      else groups.push({ key: chunk.groupKey, chunks: [chunk] })
    }
    const previousGroups = this.previousGroups
    const stableGroups = groups.map((group): MessageChunkGroup => {
      const previousGroup = previousGroups.get(group.key)
      return previousGroup && compareShallow(previousGroup.chunks, group.chunks) ? previousGroup : group
    })
    this.previousGroups = new Map(stableGroups.map((group) => [group.key, group]))
    return stableGroups
  }

  /** Adds the chunk to the group before it, unless that group is full and the next chunk belongs to another one. */
  private newChunk(chunksBefore: readonly MessageChunk[], nextChunk: MessageChunk | undefined) {
    const key = ++this.lastKey
    const previousGroupKey = chunksBefore.at(-1)?.groupKey
    const hasRoom =
      chunksBefore.filter((chunk) => chunk.groupKey === previousGroupKey).length < maxChunksPerGroup
    const joinsPreviousGroup =
      previousGroupKey !== undefined && (hasRoom || nextChunk?.groupKey === previousGroupKey)
    return { key, groupKey: joinsPreviousGroup ? previousGroupKey : key }
  }
}

function containsChunkAt(
  all: readonly GroupChatMessageModel[],
  start: number,
  { messages }: MessageChunk,
  minStart = 0,
): boolean {
  return start >= minStart && messages.every((message, index) => message === all[start + index])
}
