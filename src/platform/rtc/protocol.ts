/**
 * Signaling protocol for voice calls: JSON over a WebSocket at `/rtc`. Audio goes directly from browser to browser. The
 * server also sends subtitles as binary messages to everybody in the channel.
 *
 * `signal`, `guestJoined` and `guestLeft` are reliable: each side counts how many it has received during this stay
 * (`heard`), and gets the missing ones again after a reconnect.
 */
export type ToSignalingServer =
  /** `stay` is a random id. A client that reconnects with the same id hasn't left, as far as the others can tell. */
  | { kind: 'join'; token: string; channelId: string; userId: number; stay: string; heard: number }
  | { kind: 'signal'; to: number; signal: WebRtcSignal }
  | { kind: 'caption'; text: string; isFinal: boolean }
  | { kind: 'ping'; heard: number }

export type FromSignalingServer =
  /** The new member connects to all `others`. After a reconnect (`isBack`), missed messages follow. */
  | { kind: 'joined'; others: ChannelMember[]; isBack: boolean; iceServers: RTCIceServer[]; heard: number }
  | { kind: 'guestJoined'; guest: ChannelMember }
  | { kind: 'guestLeft'; userId: number }
  | { kind: 'signal'; from: number; signal: WebRtcSignal }
  | { kind: 'pong'; heard: number }

export interface ChannelMember {
  userId: number
  /** True for the assistant and the transcription service, which take part without a WebRTC connection. */
  isService: boolean
}

/** WebRTC negotiation between two browsers. */
export type WebRtcSignal = { description: RTCSessionDescriptionInit } | { candidate: RTCIceCandidateInit }

/** Every member sends to every other one. In a call of this size, a speaker uploads 800 kbit/s. */
export const maxCallMembers = 16

/** Close code if the token is invalid, the user was removed, or they have joined on another device. */
export const rejectedCloseCode = 4403
/** Close code if the channel already has `maxCallMembers`. */
export const channelFullCloseCode = 4429
