import { action, makeObservable, observableShallow } from 'mobx'
import { type GroupChatMessageModel, ZorviLoadingStatus } from '../../model/message/GroupChatMessageModel'

type LoadingMark = Pick<GroupChatMessageModel, 'start_message_id' | 'loading_status'>

/** The listed messages of one conversation, each once and in the order of the messaging service. */
export class MessageList {
  /** Newest first. Messages come in and go out one by one; the array stays the same. */
  readonly messages: GroupChatMessageModel[] = []

  /** By the back end's id and by the messaging service's. Those held back are here too. */
  private readonly known = new Map<string, GroupChatMessageModel>()
  /** The user's own messages that the service has not returned yet, by `messageCreateTime`. */
  private readonly unreturned = new Map<string, GroupChatMessageModel>()
  /** Marks for messages that are not here yet, by the back end's ids. */
  private readonly loadingMarks = new Map<string, number>()
  /** The back end's ids of those on which the assistant may have ended to work while there was no connection. */
  private readonly doubted = new Set<string>()
  /** The messaging service's ids of those taken back while the conversation is open: copies may still be on their way. */
  private readonly recalled = new Set<string>()
  private held: GroupChatMessageModel[] | undefined

  constructor() {
    makeObservable(this, {
      messages: observableShallow,
      markLoading: action,
      endDoubted: action,
      add: action,
      addPage: action,
      place: action,
      settle: action,
      remove: action,
      recall: action,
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

  /** The assistant may have begun or ended to work on a message. */
  markLoading({ start_message_id: id, loading_status: status }: LoadingMark): void {
    if (!id || status === ZorviLoadingStatus.noLoading) return
    this.doubted.delete(id)
    const message = this.find(id)
    if (message) message.loading_status = status
    else if (status === ZorviLoadingStatus.end || !this.loadingMarks.has(id))
      this.loadingMarks.set(id, status)
  }

  /** There was no connection for a while. What the assistant has ended meanwhile, only its next message tells. */
  doubtLoading(): void {
    for (const id of this.loadingMarks.keys()) this.doubted.add(id)
    for (const { id, loading_status: status } of this.known.values())
      if (id && status === ZorviLoadingStatus.start) this.doubted.add(id)
  }

  /** The assistant has said something. */
  endDoubted(): void {
    for (const id of this.doubted)
      this.markLoading({ start_message_id: id, loading_status: ZorviLoadingStatus.end })
  }

  /** One that has just been written. */
  add(message: GroupChatMessageModel): void {
    this.register(message)
    if (this.held) this.held.push(message)
    else this.insert(message)
  }

  /** Some of those that were written before. */
  addPage(messages: readonly GroupChatMessageModel[]): void {
    for (const message of messages) {
      this.register(message)
      this.insert(message)
    }
  }

  /** The user's own message has got its place in the conversation. */
  place(message: GroupChatMessageModel): void {
    this.register(message)
    if (this.takeOut(message)) this.insert(message)
  }

  /** The service has returned the user's own message. */
  settle(message: GroupChatMessageModel): void {
    this.unreturned.delete(message.messageCreateTime ?? '')
    this.place(message)
  }

  remove(message: GroupChatMessageModel): void {
    for (const id of [message.id, message.imMessageId]) if (id) this.known.delete(id)
    this.unreturned.delete(message.messageCreateTime ?? '')
    this.held = this.held?.filter((other) => other !== message)
    this.takeOut(message)
  }

  recall(imMessageId: string): void {
    this.recalled.add(imMessageId)
    const message = this.find(imMessageId)
    if (message) this.remove(message)
  }

  isRecalled(imMessageId: string): boolean {
    return this.recalled.has(imMessageId)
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

  /** Whichever way and moment a message comes, its place is the one that the service has given it. */
  private insert(message: GroupChatMessageModel): void {
    const { messages } = this
    // Most go to one end or the other.
    const isOldest = messages.length > 0 && messages.at(-1)!.imOrder > message.imOrder
    const place = isOldest
      ? messages.length
      : Math.max(
          0,
          messages.findIndex(({ imOrder }) => imOrder <= message.imOrder),
        )
    message.follow(messages[place])
    messages[place - 1]?.follow(message)
    messages.splice(place, 0, message)
  }

  /** False when it wasn't listed. */
  private takeOut(message: GroupChatMessageModel): boolean {
    const index = this.messages.indexOf(message)
    if (index < 0) return false
    this.messages.splice(index, 1)
    // The time may have stood above the one that is gone.
    this.messages[index - 1]?.follow(this.messages[index])
    return true
  }

  private register(message: GroupChatMessageModel): void {
    const { id, imMessageId } = message
    if (id) this.known.set(id, message)
    if (imMessageId) this.known.set(imMessageId, message)
    if (message.sendStatus !== 'success') this.unreturned.set(message.messageCreateTime ?? '', message)
    message.loading_status = this.loadingMarks.get(id ?? '') ?? message.loading_status
    this.loadingMarks.delete(id ?? '')
  }
}
