import type { PushMessage } from '../notifications/PushMessage'
import { ImError, ImErrorCode } from './ImClient'

/**
 * Protocol of the messaging service: JSON over a WebSocket at `/im`. The client sends requests (`ask`) and gets a
 * response (`answer`) to each. The service also pushes events (`tell`).
 *
 * Each change has a revision number, which gives all changes one order that is the same for everybody. Clients remember
 * the last revision they know, and sync everything after it. For the sender, getting their own message back is the ack.
 */

export interface WireMessage {
  /** Chosen by the sender, which makes retries idempotent. */
  id: string
  groupId: string
  from: string
  /** Revision at which the message was sent, which is its position in the conversation. */
  order: number
  /** Revision of the last change to the message. */
  revision: number
  /** In ms since the epoch, by the service's clock. */
  time: number
  event: string
  params: Record<string, string>
  /** For notices about events in the group, which never count as unread. */
  isNews?: true
}

export interface WireGroup {
  id: string
  name: string
  extension: string
  memberCount: number
}

/** Values that the back end syncs to the user's devices with a conversation. The messaging service ignores them. */
export interface WireNotes {
  notes?: Record<string, string>
}

export interface WireConversation extends WireNotes {
  group: WireGroup
  isPinned: boolean
  readUpTo: number
  unreadCount: number
  latest?: WireMessage
  latestReceived?: WireMessage
}

/** Pinned and read state of a conversation, synced between the user's devices. */
export interface WireMarks {
  groupId: string
  isPinned: boolean
  /** Messages up to this revision are read. */
  readUpTo: number
}

/** State of a conversation that changed since the device's last login, maybe on another device. */
export interface WireConversationState extends WireMarks, WireNotes {
  /** The user has deleted the messages up to this revision. */
  clearedUpTo: number
  /** The user has deleted the conversation, and it has no newer messages. */
  isDeleted: boolean
}

export type Change = { revision: number } & (
  | { kind: 'message'; message: WireMessage }
  | { kind: 'recall'; groupId: string; messageId: string }
  /** Only the event `joined` has `marks`: the user may have been in the group before, on another device. */
  | { kind: 'group'; group: WireGroup; event: GroupEvent; marks?: WireMarks & WireNotes }
)

export type GroupEvent =
  /** Only sent to the new member. The others get `memberJoined`. */
  | { name: 'joined'; inviter: string; text: string }
  | { name: 'memberJoined' | 'memberExited'; userId: string }
  /** Only sent to the former member. */
  | { name: 'removed' }
  | { name: 'destroyed' }
  | { name: 'updated' }

/** Requests (`ask`) and responses (`answer`) by name. */
export interface ServiceRequests {
  login: {
    ask: { userId: string; token: string; deviceId: string; deviceName: string; since: number }
    /**
     * `storeId` changes if the service has lost its data, which makes all local data of the device invalid. `marks` are
     * those that have changed since the revision `since`, maybe on another device.
     */
    answer: { storeId: string; revision: number; time: number; marks: WireConversationState[] }
  }
  logout: { ask: Record<string, never>; answer: Record<string, never> }
  renewToken: { ask: { token: string }; answer: Record<string, never> }
  ping: { ask: Record<string, never>; answer: { time: number } }
  /** Answered once the message is stored. The message then arrives as a change, unless it was `known` before. */
  send: {
    ask: { id: string; groupId: string; event: string; params: Record<string, string> }
    answer: { known?: WireMessage }
  }
  /** After a response with `isComplete`, changes are pushed as they happen. */
  changes: { ask: { since: number }; answer: { changes: Change[]; until: number; isComplete: boolean } }
  /** The conversations as of the revision `at`. */
  conversations: {
    ask: { at: number; cursor: string; limit: number; isPinnedOnly: boolean }
    answer: { conversations: WireConversation[]; cursor: string }
  }
  /** Oldest first. Returns the newest messages if `before` is missing or unknown. */
  history: {
    ask: { groupId: string; before?: string; limit: number }
    answer: { messages: WireMessage[]; cursor: string }
  }
  group: { ask: { groupId: string }; answer: WireGroup & WireNotes }
  mark: { ask: WireMarks; answer: Record<string, never> }
  /** Like `mark`, but also notifies the other members. */
  read: { ask: { groupId: string; upTo: number }; answer: Record<string, never> }
  /** Deletes the conversation up to the revision `upTo`. */
  forget: {
    ask: { groupId: string; withMessages: boolean; upTo: number }
    answer: Record<string, never>
  }
}

export type ServiceRequestName = keyof ServiceRequests

export type ToService = {
  [Q in ServiceRequestName]: { number: number; question: Q; ask: ServiceRequests[Q]['ask'] }
}[ServiceRequestName]

export type FromService =
  | { answerTo: number; answer: ServiceRequests[ServiceRequestName]['answer'] }
  | { answerTo: number; error: { code: number; description: string } }
  | { tell: 'changes'; changes: Change[] }
  | { tell: 'signal'; message: WireMessage }
  | { tell: 'read'; groupId: string; userId: string }
  /** A push message for a device without a push service. */
  | { tell: 'push'; message: PushMessage }
  /** Ends the session. */
  | { tell: 'kicked'; deviceName: string }
  | { tell: 'removed' }
  /** When the token does expire, the service closes the connection and refuses the next login. */
  | { tell: 'tokenWillExpire' }

/** In characters of JSON. Files are uploaded separately, and messages only contain their URLs. */
export const maxMessageLength = 200_000

/** Ephemeral messages only reach members who are online. They are never stored and don't count as unread. */
export const isEphemeralEvent = (event: string) => event === 'loading' || event.startsWith('rtc_')

const errorDescriptions = {
  tokenExpired: 'Token expired',
  alreadyLoggedIn: 'The user is already logged in',
  notLoggedIn: 'Nobody is logged in',
  wrongToken: 'authentication failed',
  loggedInElsewhere: 'The user is logged in on another device',
  refused: 'This message is too long to be sent',
  unreachable: 'The messaging service is out of reach',
  unknownGroup: 'You are not a member of this group',
}

export const createImError = (name: keyof typeof errorDescriptions) =>
  new ImError(ImErrorCode[name], errorDescriptions[name])
