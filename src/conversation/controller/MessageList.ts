import { action, makeObservable, observableShallow } from 'mobx'
import { type GroupChatMessageModel, ZorviLoadingStatus } from '../../model/message/GroupChatMessageModel'

/** The listed messages of one conversation, each once and in the order of the messaging service. */
export class MessageList {
  /** Newest first. Messages come in and go out one by one; the array stays the same. */
  readonly messages: GroupChatMessageModel[] = []

  /** By the back end's id and by the messaging service's. Those held back are here too. */
  private readonly known = new Map<string, GroupChatMessageModel>()
  /**
   * The user's own messages that the service has not returned yet, by `messageCreateTime`. Whatever arrives meanwhile
   * was said before them.
   */
  private readonly unreturned = new Map<string, GroupChatMessageModel>()
  /** Marks for messages that are not here yet, by the back end's ids. */
  private readonly loadingMarks = new Map<string, number>()
  private held: GroupChatMessageModel[] | undefined

  constructor() {
    makeObservable(this, {
      messages: observableShallow,
      markLoading: action,
      add: action,
      addLocal: action,
      addOlder: action,
      settle: action,
      remove: action,
      resume: action,
    })
  }

  get isPaused(): boolean {
    return this.held !== undefined
  }

  find(id: string | undefined): GroupChatMessageModel | undefined {
    return id ? this.known.get(id) : undefined
  }

  /** The user's own message that has now come back from the service. */
  findOwn({ messageCreateTime }: GroupChatMessageModel): GroupChatMessageModel | undefined {
    return this.unreturned.get(messageCreateTime ?? '')
  }

  /** The assistant has begun or ended to work on a message. */
  markLoading(id: string, status: number): void {
    const message = this.find(id)
    if (message) message.loading_status = status
    else if (status === ZorviLoadingStatus.end || !this.loadingMarks.has(id))
      this.loadingMarks.set(id, status)
  }

  add(message: GroupChatMessageModel): void {
    this.register(message)
    if (this.held) this.held.push(message)
    else this.insert(message)
  }

  /** One that the user has just written: the service will return it, and until then it stays the newest. */
  addLocal(message: GroupChatMessageModel): void {
    this.unreturned.set(message.messageCreateTime ?? '', message)
    this.add(message)
  }

  /** The service has given the message its place in the conversation. */
  settle(message: GroupChatMessageModel): void {
    this.unreturned.delete(message.messageCreateTime ?? '')
    this.register(message)
    const index = this.messages.indexOf(message)
    if (index < 0) return
    const place = this.placeOfNext(message)
    if (place !== index) {
      this.messages.splice(index, 1)
      this.messages.splice(place, 0, message)
    }
    message.follow(this.messages[place + 1])
  }

  /** One more page of history, newest first. */
  addOlder(page: readonly GroupChatMessageModel[]): void {
    if (page[0]) this.messages.at(-1)?.follow(page[0])
    for (const [index, message] of page.entries()) {
      this.register(message)
      message.follow(page[index + 1])
      if (message.sendStatus !== 'success') this.unreturned.set(message.messageCreateTime ?? '', message)
    }
    this.messages.push(...page)
  }

  remove(message: GroupChatMessageModel): void {
    for (const id of [message.id, message.imMessageId]) if (id) this.known.delete(id)
    this.unreturned.delete(message.messageCreateTime ?? '')
    this.held = this.held?.filter((other) => other !== message)
    const index = this.messages.indexOf(message)
    if (index < 0) return
    this.messages.splice(index, 1)
    // The time may have stood above the one that is gone.
    this.messages[index - 1]?.follow(this.messages[index])
  }

  /** Holds back what arrives, so that nothing moves under the user's finger. */
  pause(): void {
    this.held ??= []
  }

  resume(): void {
    const held = this.held ?? []
    this.held = undefined
    for (const message of held) this.insert(message)
  }

  private insert(message: GroupChatMessageModel): void {
    const place = this.isUnreturned(message) ? 0 : this.placeOfNext()
    message.follow(this.messages[place])
    this.messages.splice(place, 0, message)
  }

  /** After the messages that the service has not returned, which are the newest. */
  private placeOfNext(except?: GroupChatMessageModel): number {
    let place = 0
    for (const message of this.messages) {
      if (message === except) continue
      if (!this.isUnreturned(message)) break
      place++
    }
    return place
  }

  private isUnreturned(message: GroupChatMessageModel): boolean {
    return this.unreturned.get(message.messageCreateTime ?? '') === message
  }

  private register(message: GroupChatMessageModel): void {
    const { id, imMessageId } = message
    if (id) this.known.set(id, message)
    if (imMessageId) this.known.set(imMessageId, message)
    message.loading_status = this.loadingMarks.get(id ?? '') ?? message.loading_status
    this.loadingMarks.delete(id ?? '')
  }
}
