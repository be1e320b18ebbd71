/**
 * What a voice client and its meeting point say to each other: JSON texts over a WebSocket at `/rtc`. The voices
 * themselves go straight from browser to browser. Bytes are told to everybody in the channel as they are.
 *
 * Signals, and news of guests, must not get lost with a connection: each side counts what it has `heard` of them in
 * this stay, and is told again what it lacks when the client comes back.
 */
export type ToSignalingServer =
  /** `stay` is the client's own name for this stay: with it, who comes back after a lost connection was never gone. */
  | { kind: 'join'; token: string; channelId: string; userId: number; stay: string; heard: number }
  | { kind: 'signal'; to: number; signal: Signal }
  | { kind: 'caption'; text: string; isFinal: boolean }
  | { kind: 'ping'; heard: number }

export type FromSignalingServer =
  /** Whoever comes calls all who are there. When `isBack`, what happened meanwhile follows. */
  | { kind: 'joined'; others: ChannelMember[]; isBack: boolean; iceServers: RTCIceServer[]; heard: number }
  | { kind: 'guestJoined'; guest: ChannelMember }
  | { kind: 'guestLeft'; userId: number }
  | { kind: 'signal'; from: number; signal: Signal }
  | { kind: 'pong'; heard: number }

export interface ChannelMember {
  userId: number
  /** A service, which listens and speaks in its own way: there is nobody to call. */
  isService: boolean
}

/** How two browsers find each other. */
export type Signal = { description: RTCSessionDescriptionInit } | { candidate: RTCIceCandidateInit }

/** In a call. Each sends to each other: with so many, whoever speaks sends 800 kbit/s. */
export const maxCallMembers = 16

/** The meeting point closes the connection with it when the token is wrong. */
export const rejectedCloseCode = 4403
/** And with this when `mostPeople` are there. */
export const channelFullCloseCode = 4429
