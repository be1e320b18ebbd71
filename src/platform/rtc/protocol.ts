/**
 * What a voice client and its meeting point say to each other: JSON texts over a WebSocket at `/rtc`. The voices
 * themselves go straight from browser to browser. Bytes are told to everybody in the channel as they are.
 */
export type ToMeetingPoint =
  /** `stay` is the client's own name for this stay: with it, who comes back after a lost connection was never gone. */
  | { kind: 'join'; token: string; channelId: string; userId: number; stay: string }
  | { kind: 'signal'; to: number; signal: Signal }
  | { kind: 'caption'; text: string; isFinal: boolean }
  | { kind: 'ping' }

export type FromMeetingPoint =
  /** Whoever comes calls all who are there. When `isBack`, what happened meanwhile follows. */
  | { kind: 'joined'; others: Guest[]; isBack: boolean; iceServers: RTCIceServer[] }
  | { kind: 'guestJoined'; guest: Guest }
  | { kind: 'guestLeft'; userId: number }
  | { kind: 'signal'; from: number; signal: Signal }
  | { kind: 'pong' }

export interface Guest {
  userId: number
  /** A service, which listens and speaks in its own way: there is nobody to call. */
  isService: boolean
}

/** How two browsers find each other. */
export type Signal = { description: RTCSessionDescriptionInit } | { candidate: RTCIceCandidateInit }

/** The meeting point closes the connection with it when the token is wrong, or the channel full. */
export const refused = 4403
