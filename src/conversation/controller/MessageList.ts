import { action, makeObservable, observableShallow } from 'mobx'
import { type GroupChatMessageModel, ZorviLoadingStatus } from '../../model/message/GroupChatMessageModel'

type LoadingUpdate = Pick<GroupChatMessageModel, 'start_message_id' | 'loading_status'>

/** Messages of one conversation, deduplicated and in the messaging service's order. */
export class MessageList {
  /** Newest first. The array is mutated in place and never replaced. */
  readonly messages: GroupChatMessageModel[] = []

  /** By both the back end's id and the messaging service's. Includes buffered messages. */
  private readonly messagesById = new Map<string, GroupChatMessageModel>()
  /** The user's own messages that the messaging service hasn't echoed back yet, by `messageCreateTime`. */
  private readonly unconfirmedMessages = new Map<string, GroupChatMessageModel>()
  /** Loading statuses of messages that haven't arrived yet, by back-end id. */
  private readonly pendingLoadingStatuses = new Map<string, number>()
  /** Back-end ids of messages that the assistant may have finished working on while the app was offline. */
  private readonly staleLoadingIds = new Set<string>()
  /** Messaging-service ids of messages recalled while the conversation is open. Copies of them may still arrive. */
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

  /** Finds the user's own message that this echo from the messaging service belongs to. */
  findUnconfirmed({ messageCreateTime }: GroupChatMessageModel): GroupChatMessageModel | undefined {
    return this.unconfirmedMessages.get(messageCreateTime ?? '')
  }

  /** Marks the message that the assistant has started or finished working on. */
  setLoadingStatus({ start_message_id: id, loading_status: status }: LoadingUpdate): void {
    if (!id || status === ZorviLoadingStatus.noLoading) return
    this.staleLoadingIds.delete(id)
    const message = this.find(id)
    if (message) {
      message.loading_status = status
      return
    }
    // The signals may arrive in the wrong order, so a start doesn't replace an end.
    if (status === ZorviLoadingStatus.end || !this.pendingLoadingStatuses.has(id))
      this.pendingLoadingStatuses.set(id, status)
  }

  /**
   * Call after a reconnect. Signals may have been missed, so the assistant's next message ends every loading status
   * that was active.
   */
  markLoadingAsStale(): void {
    for (const id of this.pendingLoadingStatuses.keys()) this.staleLoadingIds.add(id)
    for (const { id, loading_status: status } of this.messagesById.values())
      if (id && status === ZorviLoadingStatus.start) this.staleLoadingIds.add(id)
  }

  /** Call when the assistant has sent a message. */
  endStaleLoading(): void {
    for (const id of this.staleLoadingIds)
      this.setLoadingStatus({ start_message_id: id, loading_status: ZorviLoadingStatus.end })
  }

  /** Adds a new message, or buffers it while the list is paused. */
  add(message: GroupChatMessageModel): void {
    this.indexMessage(message)
    if (this.bufferedMessages) this.bufferedMessages.push(message)
    else this.insert(message)
  }

  /** Adds older messages, even while the list is paused. */
  addPage(messages: readonly GroupChatMessageModel[]): void {
    for (const message of messages) {
      this.indexMessage(message)
      this.insert(message)
    }
  }

  /** Moves the user's own message to the position that the messaging service has given it. */
  reposition(message: GroupChatMessageModel): void {
    this.indexMessage(message)
    if (this.removeFromList(message)) this.insert(message)
  }

  /** Call when the messaging service has echoed the user's own message. */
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

  /** Buffers new messages until `resume`, so that nothing moves under the user's finger. */
  pause(): void {
    this.bufferedMessages ??= []
  }

  resume(): void {
    const bufferedMessages = this.bufferedMessages ?? []
    this.bufferedMessages = undefined
    for (const message of bufferedMessages) this.insert(message)
  }

  /** Inserts the message according to the messaging service's order, no matter how or when it arrived. */
  private insert(message: GroupChatMessageModel): void {
    const { messages } = this
    // Fast path for pages of older messages.
    const isOldest = messages.length > 0 && messages.at(-1)!.imOrder > message.imOrder
    const index = isOldest
      ? messages.length
      : Math.max(
          0,
          messages.findIndex(({ imOrder }) => imOrder <= message.imOrder),
        )
    message.updateTimeGap(messages[index])
    messages[index - 1]?.updateTimeGap(message)
    messages.splice(index, 0, message)
  }

  /** Returns false if the message wasn't listed. */
  private removeFromList(message: GroupChatMessageModel): boolean {
    const index = this.messages.indexOf(message)
    if (index < 0) return false
    this.messages.splice(index, 1)
    // The time header may have been above the removed message.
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
