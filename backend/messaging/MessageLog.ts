import type { GroupEvent, WireMessage } from '../../src/platform/im/protocol'
import type { Collection, Store } from '../Store'

export interface StoredMessage extends WireMessage {
  /** The message's id in the app's HTTP API. Some notices have none. */
  reference?: string
  /** A recalled message loses its content, but keeps its id so that it can't be sent again. */
  isRecalled?: true
}

export interface StoredEvent {
  revision: number
  groupId: string
  /** The group's name at the time, because the group may have been deleted since. */
  groupName: string
  event: GroupEvent
  /** The recipients. All members if undefined. */
  to?: string[]
}

export type MessageLogEntry =
  { revision: number; message: StoredMessage } | { revision: number; event: StoredEvent }

/** All messages and events of all groups, in one order that is the same for all users. */
export class MessageLog {
  revision = 0
  private readonly messages: Collection<StoredMessage>
  private readonly events: Collection<StoredEvent>
  private readonly entries: MessageLogEntry[] = []
  private readonly messagesByGroup = new Map<string, StoredMessage[]>()
  private readonly idsByReference = new Map<string, string>()

  constructor(store: Store) {
    this.messages = store.collection('im.messages')
    this.events = store.collection('im.events')
    for (const message of this.messages.all()) {
      this.indexMessage(message)
      this.entries.push({ revision: message.order, message })
      if (message.revision > message.order) this.entries.push({ revision: message.revision, message })
    }
    for (const event of this.events.all()) this.entries.push({ revision: event.revision, event })
    this.entries.sort((a, b) => a.revision - b.revision)
    for (const list of this.messagesByGroup.values()) list.sort((a, b) => a.order - b.order)
    this.revision = this.entries.at(-1)?.revision ?? 0
  }

  message(id: string): StoredMessage | undefined {
    return this.messages.get(id)
  }

  allMessages(): StoredMessage[] {
    return this.messages.all()
  }

  messageByReference(reference: string): StoredMessage | undefined {
    return this.message(this.idsByReference.get(reference) ?? '')
  }

  addMessage(draft: Omit<StoredMessage, 'order' | 'revision'>): StoredMessage {
    const order = ++this.revision
    const message = { ...draft, order, revision: order }
    this.messages.put(message.id, message)
    this.indexMessage(message)
    this.entries.push({ revision: order, message })
    return message
  }

  /** Changes a message without moving it: it keeps its `order`. */
  updateMessage(message: StoredMessage, change: Partial<Pick<StoredMessage, 'params' | 'isRecalled'>>): void {
    Object.assign(message, change, { revision: ++this.revision })
    this.messages.put(message.id, message)
    this.entries.push({ revision: message.revision, message })
  }

  addEvent(draft: Omit<StoredEvent, 'revision'>): StoredEvent {
    const event = { ...draft, revision: ++this.revision }
    this.events.put(String(event.revision), event)
    this.entries.push({ revision: event.revision, event })
    return event
  }

  /** Oldest first. Skips a message's older edits, and everything about a recalled message but the recall. */
  *entriesAfter(revision: number): Generator<MessageLogEntry> {
    for (
      let i = indexAfter(this.entries, revision, (entry) => entry.revision);
      i < this.entries.length;
      i++
    ) {
      const entry = this.entries[i]!
      if ('event' in entry) yield entry
      else {
        const { message } = entry
        const isOriginal = entry.revision === message.order
        const isCurrent = isOriginal ? !message.isRecalled : entry.revision === message.revision
        if (isCurrent) yield entry
      }
    }
  }

  /** The messages with `after` < `order` < `before`, newest first. */
  *messagesNewestFirst(groupId: string, before: number, after: number): Generator<StoredMessage> {
    const messages = this.messagesByGroup.get(groupId) ?? []
    for (let i = indexAfter(messages, before - 1, (message) => message.order) - 1; i >= 0; i--) {
      const message = messages[i]!
      if (message.order <= after) return
      if (!message.isRecalled) yield message
    }
  }

  private indexMessage(message: StoredMessage): void {
    const messages = this.messagesByGroup.get(message.groupId)
    if (messages) messages.push(message)
    else this.messagesByGroup.set(message.groupId, [message])
    if (message.reference) this.idsByReference.set(message.reference, message.id)
  }
}

/** Binary search for the first item whose number is greater than `number`. */
function indexAfter<T>(items: T[], number: number, numberOf: (item: T) => number): number {
  let [low, high] = [0, items.length]
  while (low < high) {
    const middle = (low + high) >> 1
    if (numberOf(items[middle]!) > number) high = middle
    else low = middle + 1
  }
  return low
}
