import type { PushMessage } from '../notifications/PushMessage'

/** What a message carries: an event's name and a map from text to text, one entry of it a JSON payload. */
export interface ImBody {
  event: string
  params: Record<string, string>
}

/** Plain data: `JSON.parse(JSON.stringify(message))` is the message again. */
export interface ImMessage {
  /** The service's id; until the service has acknowledged the message, the one it got when it was created. */
  id: string
  /** The group's id, which is also its conversation's. */
  conversationId: string
  from: string
  to: string
  /** Its place in the conversation, the same for everybody. Those that have not gone out come last. */
  order: number
  /** Grows with each change that the service makes to the message. */
  revision: number
  chatType: 'group'
  direction: 'send' | 'receive'
  /** Milliseconds since the epoch by the service's clock, whatever the phone's clock says. */
  serverTime: number
  status: 'create' | 'progress' | 'success' | 'fail'
  isRead: boolean
  body: ImBody
}

export interface ImGroup {
  id: string
  name: string
  /** The JSON text that the back end keeps with the group; empty when there is none. */
  extension: string
  memberCount: number
}

/** A conversation as the device knows it; reading all of them costs one read of one table. */
export interface ImConversation {
  id: string
  type: 'group'
  name?: string
  avatar?: string
  isPinned: boolean
  /** Notes that the app keeps with the conversation on this device; some the back end has for the next one. */
  extension: Record<string, string>
  unreadCount: number
  latestMessage?: ImMessage
  /** The latest that somebody else wrote. */
  latestReceivedMessage?: ImMessage
  /** The local copy of the group; see `ImClient.group`. */
  group?: ImGroup
}

export interface ImPage<T> {
  items: T[]
  /** Asks for the page after this one; empty at the end. */
  cursor: string
}

export interface ImReadReceipt {
  conversationId: string
  /** Who has read the conversation to its end. */
  userId: string
}

/** What the service or the way to it refuses. `code` is one of `ImErrorCode`. */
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
  /** Nobody is logged in. */
  notLoggedIn: 201,
  wrongToken: 202,
  unknownUser: 204,
  loggedInElsewhere: 217,
  anotherUserLoggedIn: 218,
  /** The service can't be reached or didn't answer in time. What was to be sent waits in the outbox. */
  unreachable: 300,
  /** The service doesn't accept the message and never will; it is gone from the device. */
  refused: 508,
  unknownGroup: 600,
} as const

export interface ImConnectionEvents {
  connected(): void
  disconnected(): void
  /** The device keeps nothing, as when its disk is full, and without that there is no connection. It is tried again. */
  storageFailed(): void
  loggedInOnOtherDevice(deviceName: string): void
  removedFromServer(): void
  /** The account was signed in on another device later than here; this client is logged out now. */
  kickedByOtherDevice(): void
  tokenWillExpire(): void
  tokenDidExpire(): void
}

export interface ImChatEvents {
  /**
   * In the order of the service, each message once. Own messages come too, completed by the back end, always after
   * their `send` has resolved.
   */
  messagesReceived(messages: ImMessage[]): void
  groupMessagesRead(receipts: ImReadReceipt[]): void
  messagesRecalled(messages: ImMessage[]): void
  /** The device's copy is changed already. */
  messageContentChanged(message: ImMessage, operatorId: string, time: number): void
  /** A message has changed that is older than what the device keeps of its conversation. */
  olderMessageChanged(message: ImMessage): void
}

/** The outcome of every send, those retried after a reload included. `id` is the one the message was created with. */
export interface ImSendEvents {
  success(id: string, message: ImMessage): void
  error(id: string, message: ImMessage, error: Pick<ImError, 'code' | 'description'>): void
}

export interface ImGroupEvents {
  invitationAutoAccepted(groupId: string, inviter: string, text: string): void
  memberJoined(groupId: string, memberId: string): void
  memberExited(groupId: string, memberId: string): void
  /**
   * The current user is no longer a member, and the device has forgotten the group; the same goes for one that is
   * destroyed. After a gap it may be known again by then: somebody has added the user anew.
   */
  userRemoved(groupId: string, groupName: string): void
  destroyed(groupId: string, groupName: string): void
  /** Name or extension changed; the device's copy is up to date. */
  specificationUpdated(group: ImGroup): void
}

export interface ImPushEvents {
  /** What a relay would have brought, had there been one. Only one of the browser's tabs gets it. */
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
 * Group messaging for one signed-in person: the connection, and everything received, kept on the device.
 *
 * Reads of the device answer at once, also offline and before `login`. What needs the service rejects with an
 * `ImError` when that is out of reach or refuses. The tabs of a browser share one session: each tab uses its client
 * as if it were alone.
 */
export interface ImClient {
  /** Opens what the device has of this person, and takes up their last login when there is one (`isLoginBefore`). */
  init(appKey: string, userId: string): Promise<void>
  login(userId: string, token: string): Promise<void>
  /** Messages and conversations stay on the device. */
  logout(): Promise<void>
  readonly isConnected: boolean
  readonly isLoginBefore: boolean
  /** Empty before `init` and after `logout`. */
  readonly currentUserId: string
  renewToken(token: string): Promise<void>

  /** A second registration of the same kind under the same identifier replaces the first. */
  setHandlers<Kind extends keyof ImHandlers>(
    kind: Kind,
    identifier: string,
    handlers: Partial<ImHandlers[Kind]>,
  ): void
  /** Until the first call, all events but those of the connection are held back. */
  startCallbacks(): void

  /** Not sent yet, but has its id. */
  createMessage(groupId: string, event: string, params: Record<string, string>): ImMessage
  /**
   * Resolves to the message as the service has it, once the service has acknowledged it. Rejected as `unreachable`
   * it stays in the outbox, through reloads too, and goes out when there is a connection again. Rejected with anything
   * but an `ImError`, the device can't keep it, and it won't go out.
   * Signals (`loading`, `rtc_*`) reach only who is online now, are stored nowhere and never retried.
   */
  send(message: ImMessage): Promise<ImMessage>
  /** Hurries an unsent message; harmless when it has gone out meanwhile. The outcome comes as a send event. */
  resend(message: ImMessage): void
  /** Takes it back before it goes out. Resolves to the message when it has gone out already, and stays. */
  cancelUnsent(messageId: string): Promise<ImMessage | undefined>
  /** Deletes it on the device only. */
  deleteMessage(conversationId: string, messageId: string): Promise<void>

  /** Those of these groups that are on the device, in no particular order. */
  conversations(ids: readonly string[]): Promise<ImConversation[]>
  /** All on the device, one part after the other: many at once would hold up the screen. */
  conversationBatches(): AsyncIterable<ImConversation[]>
  /** An empty one when the device has none yet. */
  conversation(id: string): Promise<ImConversation>
  fetchConversations(request: {
    cursor?: string
    limit?: number
    isPinnedOnly?: boolean
  }): Promise<ImPage<ImConversation>>
  markAllRead(conversationId: string): Promise<void>
  /** The user has the newest before them. Unread messages that the device has yet to fetch stay unread. */
  markSeen(conversationId: string): Promise<void>
  markRead(conversationId: string, messageIds: readonly string[]): Promise<void>
  /**
   * Tells the others, and the user's next device, that the whole conversation is read. When the service is out of reach,
   * the device does what `markSeen` does.
   */
  sendReadReceipt(conversationId: string): Promise<void>
  setExtension(conversationId: string, extension: Record<string, string>): Promise<void>
  setPinned(conversationId: string, isPinned: boolean): Promise<void>
  /** For this person, here and at the service. What arrives meanwhile stays, and with it the conversation. */
  deleteConversation(id: string, options: { withMessages: boolean }): Promise<void>
  /** All of it, on this device only. */
  deleteLocalConversation(id: string): Promise<void>
  /** Logs out and deletes everything on this device, for an account that is deleted; the service keeps its own. */
  deleteLocalData(): Promise<void>

  /** One page of the device's store, oldest first: those before the message `before`, or the newest. */
  messages(conversationId: string, before?: string, limit?: number): Promise<ImMessage[]>
  /** Whether the device has it. */
  hasMessage(messageId: string): Promise<boolean>
  /** The same from the service, saved on the device. `cursor` is the next page's `before`. */
  fetchHistory(conversationId: string, before?: string, limit?: number): Promise<ImPage<ImMessage>>

  /** The device's copy. */
  group(id: string): Promise<ImGroup | undefined>
  fetchGroup(id: string): Promise<ImGroup>
}
