import type { PushMessage } from '../notifications/PushMessage'

/** The content of a message: an event name and parameters, one of which contains a JSON payload. */
export interface ImBody {
  event: string
  params: Record<string, string>
}

/** Plain data, which can be converted to JSON and back. */
export interface ImMessage {
  /** Assigned by `createMessage`, and the same for all members. */
  id: string
  /** The same as the id of the group. */
  conversationId: string
  from: string
  to: string
  /** Sequence number in the conversation, the same for all members. Unsent messages come last. */
  order: number
  /** Increases whenever the service changes the message. */
  revision: number
  chatType: 'group'
  direction: 'send' | 'receive'
  /** In ms since the epoch, by the service's clock. */
  serverTime: number
  status: 'create' | 'progress' | 'success' | 'fail'
  isRead: boolean
  body: ImBody
}

export interface ImGroup {
  id: string
  name: string
  /** JSON text that the back end stores with the group. Empty if there is none. */
  extension: string
  memberCount: number
}

/** A conversation as it is stored on this device. All data is in one table, so that reading all of them is fast. */
export interface ImConversation {
  id: string
  type: 'group'
  name?: string
  avatar?: string
  isPinned: boolean
  /** Values that the app stores with the conversation on this device. The back end also syncs some of them. */
  extension: Record<string, string>
  unreadCount: number
  latestMessage?: ImMessage
  /** The latest message of another member. */
  latestReceivedMessage?: ImMessage
  /** The local copy of the group, as returned by `ImClient.group`. */
  group?: ImGroup
}

export interface ImPage<T> {
  items: T[]
  /** Gets the next page. Empty on the last one. */
  cursor: string
}

export interface ImReadReceipt {
  conversationId: string
  /** The member who has read the whole conversation. */
  userId: string
}

/** The service has refused a request, or is unreachable. `code` is one of `ImErrorCode`. */
export class ImError extends Error {
  override readonly name = 'ImError'

  constructor(
    readonly code: number,
    readonly description: string,
  ) {
    super(description)
  }
}

export const ImErrorCode = {
  tokenExpired: 108,
  alreadyLoggedIn: 200,
  notLoggedIn: 201,
  wrongToken: 202,
  unknownUser: 204,
  loggedInElsewhere: 217,
  anotherUserLoggedIn: 218,
  /** The service can't be reached or didn't respond in time. Unsent messages stay in the outbox. */
  unreachable: 300,
  /** The service will never accept the message, which is deleted from the device. */
  refused: 508,
  unknownGroup: 600,
} as const

export interface ImConnectionEvents {
  connected(): void
  disconnected(): void
  /** The database can't be written, for example on a full disk. The client can't connect without it, but retries. */
  storageFailed(): void
  loggedInOnOtherDevice(deviceName: string): void
  removedFromServer(): void
  /** The account was signed in on another device after this one, and this client is logged out now. */
  kickedByOtherDevice(): void
  tokenWillExpire(): void
  tokenDidExpire(): void
}

export interface ImChatEvents {
  /**
   * New messages, in order and each only once. The user's own messages are included, completed by the back end, and
   * always arrive after `send` has resolved.
   */
  messagesReceived(messages: ImMessage[]): void
  groupMessagesRead(receipts: ImReadReceipt[]): void
  messagesRecalled(messages: ImMessage[]): void
  /** The local copy is already updated. */
  messageContentChanged(message: ImMessage, operatorId: string, time: number): void
  /** A message has changed that is older than the local part of its conversation. */
  olderMessageChanged(message: ImMessage): void
}

/** The outcome for every sent message, even if it was retried after a reload. */
export interface ImSendEvents {
  success(id: string, message: ImMessage): void
  error(id: string, message: ImMessage, error: Pick<ImError, 'code' | 'description'>): void
}

export interface ImGroupEvents {
  invitationAutoAccepted(groupId: string, inviter: string, text: string): void
  memberJoined(groupId: string, memberId: string): void
  memberExited(groupId: string, memberId: string): void
  /**
   * The user is no longer a member, and the local data of the group is deleted, as for `destroyed`. If the device was
   * offline, the user may already be a member again.
   */
  userRemoved(groupId: string, groupName: string): void
  destroyed(groupId: string, groupName: string): void
  /** Name or extension has changed. The local copy is already updated. */
  specificationUpdated(group: ImGroup): void
}

export interface ImPushEvents {
  /** A push message for a device without a push service. Only one of the browser's tabs gets it. */
  received(message: PushMessage): void
}

export interface ImHandlers {
  connection: ImConnectionEvents
  chat: ImChatEvents
  send: ImSendEvents
  group: ImGroupEvents
  push: ImPushEvents
}

/**
 * Group messaging for one signed-in user, with a local copy of everything that was received.
 *
 * Local data can be read immediately, even offline and before `login`. Methods that need the service reject with an
 * `ImError` if it refuses the request or is unreachable. The tabs of a browser share one session, but each can use its
 * client as if it were the only one.
 */
export interface ImClient {
  /** Opens the user's local data, and resumes their last login if there is one (`isLoginBefore`). */
  init(appKey: string, userId: string): Promise<void>
  login(userId: string, token: string): Promise<void>
  /** Messages and conversations stay on the device. */
  logout(): Promise<void>
  readonly isConnected: boolean
  readonly isLoginBefore: boolean
  /** Empty before `init` and after `logout`. */
  readonly currentUserId: string
  renewToken(token: string): Promise<void>

  /** Replaces earlier handlers of the same kind with the same identifier. */
  setHandlers<Kind extends keyof ImHandlers>(
    kind: Kind,
    identifier: string,
    handlers: Partial<ImHandlers[Kind]>,
  ): void
  /** Until the first call, all events except for connection events are held back. */
  startCallbacks(): void

  /** Creates a message with an id, but doesn't send it. */
  createMessage(groupId: string, event: string, params: Record<string, string>): ImMessage
  /**
   * Resolves to the service's version of the message once the service has acknowledged it. If this rejects with
   * `unreachable`, the message stays in the outbox, even after a reload, and is sent after reconnecting. If this
   * rejects with anything but an `ImError`, the message couldn't be stored and won't be sent.
   *
   * Ephemeral messages (`loading`, `rtc_*`) only reach members who are online, and are never stored or retried.
   */
  send(message: ImMessage): Promise<ImMessage>
  /** Retries an unsent message now. Harmless if it was already sent. The outcome is reported as a send event. */
  resend(message: ImMessage): void
  /** Removes a message from the outbox. If it was already sent, keeps it and resolves to it. */
  cancelUnsent(messageId: string): Promise<ImMessage | undefined>
  /** Only deletes the message on this device. */
  deleteMessage(conversationId: string, messageId: string): Promise<void>

  /** The local conversations of these groups, in no particular order. */
  conversations(ids: readonly string[]): Promise<ImConversation[]>
  /** All local conversations, in batches that keep the UI responsive. */
  conversationBatches(): AsyncIterable<ImConversation[]>
  /** Resolves to an empty conversation if there is no local one yet. */
  conversation(id: string): Promise<ImConversation>
  fetchConversations(request: {
    cursor?: string
    limit?: number
    isPinnedOnly?: boolean
  }): Promise<ImPage<ImConversation>>
  markAllRead(conversationId: string): Promise<void>
  /** Marks all local messages as read. Unread messages that haven't been fetched yet stay unread. */
  markStoredRead(conversationId: string): Promise<void>
  markRead(conversationId: string, messageIds: readonly string[]): Promise<void>
  /**
   * Marks the whole conversation as read, locally and on the service, which tells the other members. If the service is
   * unreachable, this only has the effect of `markStoredRead`.
   */
  sendReadReceipt(conversationId: string): Promise<void>
  setExtension(conversationId: string, extension: Record<string, string>): Promise<void>
  setPinned(conversationId: string, isPinned: boolean): Promise<void>
  /** Deletes the conversation for this user, locally and on the service, but keeps messages that arrive meanwhile. */
  deleteConversation(id: string, options: { withMessages: boolean }): Promise<void>
  /** Deletes the conversation and its messages on this device only. */
  deleteLocalConversation(id: string): Promise<void>
  /** Logs out and deletes all local data, after the account was deleted. Doesn't delete anything on the service. */
  deleteLocalData(): Promise<void>

  /** One page of local messages, oldest first: those before the message with the id `before`, or the newest ones. */
  messages(conversationId: string, before?: string, limit?: number): Promise<ImMessage[]>
  /** Whether the message is stored on this device. */
  hasMessage(messageId: string): Promise<boolean>
  /** Like `messages`, but from the service. Also stores the page locally. `cursor` is `before` for the next page. */
  fetchHistory(conversationId: string, before?: string, limit?: number): Promise<ImPage<ImMessage>>

  /** The local copy. */
  group(id: string): Promise<ImGroup | undefined>
  fetchGroup(id: string): Promise<ImGroup>
}
