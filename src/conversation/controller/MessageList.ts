import { action, makeObservable, observableShallow } from 'mobx'
import { type GroupChatMessageModel, ZorviLoadingStatus } from '../../model/message/GroupChatMessageModel'

type LoadingUpdate = Pick<GroupChatMessageModel, 'start_message_id' | 'loading_status'>

/** The listed messages of one conversation, each once and in the order of the messaging service. */
export class MessageList {
  /** Newest first. Messages come in and go out one by one; the array stays the same. */
  readonly messages: GroupChatMessageModel[] = []

  /** By the back end's id and by the messaging service's. Those held back are here too. */
  private readonly messagesById = new Map<string, GroupChatMessageModel>()
  /** The user's own messages that the service has not returned yet, by `messageCreateTime`. */
  private readonly unconfirmedMessages = new Map<string, GroupChatMessageModel>()
  /** Marks for messages that are not here yet, by the back end's ids. */
  private readonly pendingLoadingStatuses = new Map<string, number>()
  /** The back end's ids of those on which the assistant may have ended to work while there was no connection. */
  private readonly staleLoadingIds = new Set<string>()
  /** The messaging service's ids of those taken back while the conversation is open: copies may still be on their way. */
  private readonly recalledIds = new Set<string>()
  private bufferedMessages: GroupChatMessageModel[] | undefined

  constructor() {
    makeObservable(this, {
      messages: observableShallow,
      setLoadingStatus: action,
      endStaleLoading: action,
      add: action,
      addPage: action,
      reposition: action,
      confirmSent: action,
      remove: action,
      recall: action,
      resume: action,
    })
  }

  get isPaused(): boolean {
    return this.bufferedMessages !== undefined
  }

  find(id: string | undefined): GroupChatMessageModel | undefined {
    return id ? this.messagesById.get(id) : undefined
  }

  /** The user's own message that has now come back from the service. */
  findUnconfirmed({ messageCreateTime }: GroupChatMessageModel): GroupChatMessageModel | undefined {
    return this.unconfirmedMessages.get(messageCreateTime ?? '')
  }

  /** The assistant may have begun or ended to work on a message. */
  setLoadingStatus({ start_message_id: id, loading_status: status }: LoadingUpdate): void {
    if (!id || status === ZorviLoadingStatus.noLoading) return
    this.staleLoadingIds.delete(id)
    const message = this.find(id)
    if (message) message.loading_status = status
    else if (status === ZorviLoadingStatus.end || !this.pendingLoadingStatuses.has(id))
      this.pendingLoadingStatuses.set(id, status)
  }

  /** There was no connection for a while. What the assistant has ended meanwhile, only its next message tells. */
  markLoadingAsStale(): void {
    for (const id of this.pendingLoadingStatuses.keys()) this.staleLoadingIds.add(id)
    for (const { id, loading_status: status } of this.messagesById.values())
      if (id && status === ZorviLoadingStatus.start) this.staleLoadingIds.add(id)
  }

  /** The assistant has said something. */
  endStaleLoading(): void {
    for (const id of this.staleLoadingIds)
      this.setLoadingStatus({ start_message_id: id, loading_status: ZorviLoadingStatus.end })
  }

  /** One that has just been written. */
  add(message: GroupChatMessageModel): void {
    this.indexMessage(message)
    if (this.bufferedMessages) this.bufferedMessages.push(message)
    else this.insert(message)
  }

  /** Some of those that were written before. */
  addPage(messages: readonly GroupChatMessageModel[]): void {
    for (const message of messages) {
      this.indexMessage(message)
      this.insert(message)
    }
  }

  /** The user's own message has got its place in the conversation. */
  reposition(message: GroupChatMessageModel): void {
    this.indexMessage(message)
    if (this.removeFromList(message)) this.insert(message)
  }

  /** The service has returned the user's own message. */
  confirmSent(message: GroupChatMessageModel): void {
    this.unconfirmedMessages.delete(message.messageCreateTime ?? '')
    this.reposition(message)
  }

  remove(message: GroupChatMessageModel): void {
    for (const id of [message.id, message.imMessageId]) if (id) this.messagesById.delete(id)
    this.unconfirmedMessages.delete(message.messageCreateTime ?? '')
    this.bufferedMessages = this.bufferedMessages?.filter((other) => other !== message)
    this.removeFromList(message)
  }

  recall(imMessageId: string): void {
    this.recalledIds.add(imMessageId)
    const message = this.find(imMessageId)
    if (message) this.remove(message)
  }

  isRecalled(imMessageId: string): boolean {
    return this.recalledIds.has(imMessageId)
  }

  /** Holds back what arrives, so that nothing moves under the user's finger. */
  pause(): void {
    this.bufferedMessages ??= []
  }

  resume(): void {
    const held = this.bufferedMessages ?? []
    this.bufferedMessages = undefined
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
    message.updateTimeGap(messages[place])
    messages[place - 1]?.updateTimeGap(message)
    messages.splice(place, 0, message)
  }

  /** False when it wasn't listed. */
  private removeFromList(message: GroupChatMessageModel): boolean {
    const index = this.messages.indexOf(message)
    if (index < 0) return false
    this.messages.splice(index, 1)
    // The time may have stood above the one that is gone.
    this.messages[index - 1]?.updateTimeGap(this.messages[index])
    return true
  }

  private indexMessage(message: GroupChatMessageModel): void {
    const { id, imMessageId } = message
    if (id) this.messagesById.set(id, message)
    if (imMessageId) this.messagesById.set(imMessageId, message)
    if (message.sendStatus !== 'success')
      this.unconfirmedMessages.set(message.messageCreateTime ?? '', message)
    message.loading_status = this.pendingLoadingStatuses.get(id ?? '') ?? message.loading_status
    this.pendingLoadingStatuses.delete(id ?? '')
  }
}
