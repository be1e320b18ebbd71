import type { GroupEvent, WireMessage } from '../../src/platform/im/protocol'
import type { Collection, Store } from '../Store'

export interface StoredMessage extends WireMessage {
  /** The back end's own id of it, where it has one. */
  reference?: string
  /** What was recalled keeps its id, so that it can't be sent again, and nothing else. */
  isRecalled?: true
}

export interface StoredEvent {
  revision: number
  groupId: string
  /** The group's name at that time: it may be gone since. */
  groupName: string
  event: GroupEvent
  /** Only these learn of it; without it, the members. */
  to?: string[]
}

export type TimelineEntry =
  { revision: number; message: StoredMessage } | { revision: number; event: StoredEvent }

/** Everything that ever happened in the groups, in the one order that everybody sees. */
export class Timeline {
  revision = 0
  private readonly messages: Collection<StoredMessage>
  private readonly events: Collection<StoredEvent>
  private readonly entries: TimelineEntry[] = []
  private readonly byGroup = new Map<string, StoredMessage[]>()
  private readonly byReference = new Map<string, string>()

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
    for (const list of this.byGroup.values()) list.sort((a, b) => a.order - b.order)
    this.revision = this.entries.at(-1)?.revision ?? 0
  }

  message(id: string): StoredMessage | undefined {
    return this.messages.get(id)
  }

  allMessages(): StoredMessage[] {
    return this.messages.all()
  }

  messageByReference(reference: string): StoredMessage | undefined {
    return this.message(this.byReference.get(reference) ?? '')
  }

  addMessage(draft: Omit<StoredMessage, 'order' | 'revision'>): StoredMessage {
    const order = ++this.revision
    const message = { ...draft, order, revision: order }
    this.messages.put(message.id, message)
    this.indexMessage(message)
    this.entries.push({ revision: order, message })
    return message
  }

  /** Changes the message where it stands; its place in the order stays. */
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

  /** In order, without what a later entry says again. */
  *entriesAfter(revision: number): Generator<TimelineEntry> {
    for (
      let i = indexAfter(this.entries, revision, (entry) => entry.revision);
      i < this.entries.length;
      i++
    ) {
      const entry = this.entries[i]!
      if ('event' in entry) yield entry
      else {
        const { message } = entry
        const isFirst = entry.revision === message.order
        if (isFirst ? !message.isRecalled : entry.revision === message.revision) yield entry
      }
    }
  }

  /** Newest first, those with `after` < order < `before`. */
  *newestFirst(groupId: string, before: number, after: number): Generator<StoredMessage> {
    const messages = this.byGroup.get(groupId) ?? []
    for (let i = indexAfter(messages, before - 1, (message) => message.order) - 1; i >= 0; i--) {
      const message = messages[i]!
      if (message.order <= after) return
      if (!message.isRecalled) yield message
    }
  }

  private indexMessage(message: StoredMessage): void {
    const messages = this.byGroup.get(message.groupId)
    if (messages) messages.push(message)
    else this.byGroup.set(message.groupId, [message])
    if (message.reference) this.byReference.set(message.reference, message.id)
  }
}

/** Where the first item lies whose number is above the given one. */
function indexAfter<T>(items: T[], number: number, numberOf: (item: T) => number): number {
  let [low, high] = [0, items.length]
  while (low < high) {
    const middle = (low + high) >> 1
    if (numberOf(items[middle]!) > number) high = middle
    else low = middle + 1
  }
  return low
}
