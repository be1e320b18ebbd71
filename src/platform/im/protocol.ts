import type { PushMessage } from '../notifications/PushMessage'
import { ImError, ImErrorCode } from './ImClient'

/**
 * What the messaging client and its service say to each other: JSON texts over a WebSocket at `/im`. The client asks
 * and gets an answer to each question; besides, the service tells what happens.
 *
 * All that happens has a number, and the numbers give the one order that everybody sees. A client remembers the last
 * number it has seen and asks for what came after it. An own message that comes back this way is acknowledged.
 */

export interface WireMessage {
  /** Chosen by the sender, so that a message sent twice is one message. */
  id: string
  groupId: string
  from: string
  /** The number under which it was sent: its place in the conversation. */
  order: number
  /** The number of its last change. */
  revision: number
  /** Milliseconds since the epoch, by the service's clock. */
  time: number
  event: string
  params: Record<string, string>
  /** It waits for nobody: it never counts as unread. */
  isNews?: true
}

export interface WireGroup {
  id: string
  name: string
  extension: string
  memberCount: number
}

/** What the back end has the person's devices note with a conversation; it means nothing to the service. */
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

/** What a person did with a conversation; devices learn of each other's. */
export interface WireMarks {
  groupId: string
  isPinned: boolean
  /** The messages up to this number are read. */
  readUpTo: number
}

export type Change = { revision: number } & (
  | { kind: 'message'; message: WireMessage }
  | { kind: 'recall'; groupId: string; messageId: string }
  /** `marks` come with `joined`: the person may have been there on another device since. */
  | { kind: 'group'; group: WireGroup; event: GroupEvent; marks?: WireMarks & WireNotes }
)

export type GroupEvent =
  /** To the new member alone; the others see `memberJoined`. */
  | { name: 'joined'; inviter: string; text: string }
  | { name: 'memberJoined' | 'memberExited'; userId: string }
  /** To the former member alone. */
  | { name: 'removed' }
  | { name: 'destroyed' }
  | { name: 'updated' }

/** Question and answer by name. */
export interface Questions {
  login: {
    ask: { userId: string; token: string; deviceId: string; deviceName: string; since: number }
    /**
     * `storeId` changes when the service lost its memory: what a device knows is void then. `marks` are those that were
     * changed since the number `since`, perhaps on another device.
     */
    answer: { storeId: string; revision: number; time: number; marks: (WireMarks & WireNotes)[] }
  }
  logout: { ask: Record<string, never>; answer: Record<string, never> }
  renewToken: { ask: { token: string }; answer: Record<string, never> }
  ping: { ask: Record<string, never>; answer: { time: number } }
  /** Answered when the message is safe; it comes back as a change, unless it was `known` before. */
  send: {
    ask: { id: string; groupId: string; event: string; params: Record<string, string> }
    answer: { known?: WireMessage }
  }
  /** After the answer with `isComplete`, changes are told as they happen. */
  changes: { ask: { since: number }; answer: { changes: Change[]; until: number; isComplete: boolean } }
  /** As they were at the number `at`. */
  conversations: {
    ask: { at: number; cursor: string; limit: number; isPinnedOnly: boolean }
    answer: { conversations: WireConversation[]; cursor: string }
  }
  /** Oldest first. Without `before`, or when the service doesn't know it, the newest. */
  history: {
    ask: { groupId: string; before?: string; limit: number }
    answer: { messages: WireMessage[]; cursor: string }
  }
  group: { ask: { groupId: string }; answer: WireGroup & WireNotes }
  mark: { ask: WireMarks; answer: Record<string, never> }
  /** Tells the other members too. */
  read: { ask: { groupId: string; upTo: number }; answer: Record<string, never> }
  /** Deletes what happened up to the number `upTo`. */
  forget: {
    ask: { groupId: string; withMessages: boolean; upTo: number }
    answer: Record<string, never>
  }
}

export type Question = keyof Questions

export type ToService = {
  [Q in Question]: { number: number; question: Q; ask: Questions[Q]['ask'] }
}[Question]

export type FromService =
  | { answerTo: number; answer: Questions[Question]['answer'] }
  | { answerTo: number; error: { code: number; description: string } }
  | { tell: 'changes'; changes: Change[] }
  | { tell: 'signal'; message: WireMessage }
  | { tell: 'read'; groupId: string; userId: string }
  /** In place of a relay that can't reach the device. */
  | { tell: 'push'; message: PushMessage }
  /** The session ends with it. */
  | { tell: 'kicked'; deviceName: string }
  | { tell: 'removed' }
  /** When the token does expire, the service closes the connection and refuses the next login. */
  | { tell: 'tokenWillExpire' }

/** In characters of its JSON text. A file goes another way, and its address in the message. */
export const maxMessageLength = 200_000

/** Signals are for who is online now: stored nowhere, counted nowhere. */
export const isSignal = (event: string) => event === 'loading' || event.startsWith('rtc_')

/** The app tells the refusals of a login apart by these texts too. */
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
