export interface VoiceEvents {
  /** Also called for members who were there before the user. */
  memberJoined(userId: number): void
  memberLeft(userId: number): void
  /** Everybody who is speaking now, including the user. */
  speakersChanged(userIds: number[]): void
  /** Sent to all members by a service in the channel. */
  message(bytes: Uint8Array): void
  /** False while reconnecting to the channel, or if the user can't reach any of the other members. */
  connectionChanged(isConnected: boolean): void
  disconnected(reason: DisconnectReason): void
  /** False if the microphone was denied, unplugged or taken by another app. True once it is available again. */
  microphoneChanged(isOpen: boolean): void
}

/**
 * "unreachable": reconnecting has failed. "sentAway": the user has joined on another device, or isn't allowed in the
 * channel. "full": the channel has too many members.
 */
export type DisconnectReason = 'unreachable' | 'sentAway' | 'full'

/** The user's connection to a voice channel. */
export interface VoiceChannel {
  /** Resolves once the user has joined, maybe before the microphone is open. Rejects if the user can't join. */
  join(): Promise<void>
  /**
   * Can be called at any time, even while joining. Closes the microphone and stops all events immediately. The user
   * only leaves the channel for the others when `lastWords` has resolved.
   */
  leave(lastWords?: Promise<void>): void
  /** Resolves to false if there is no microphone to unmute. */
  setMuted(isMuted: boolean): Promise<boolean>
  /** Sends what the user says as text, for services without speech recognition. */
  sendCaption(text: string, isFinal: boolean): void
  /** For speech recognition. */
  readonly microphone: MediaStreamTrack | undefined
  /** When the microphone last picked up any sound, even background noise. A `performance.now()` timestamp. */
  readonly lastSoundAt: number
}

export interface VoiceService {
  open(target: VoiceChannelTarget, events: VoiceEvents): VoiceChannel
}

export interface VoiceChannelTarget {
  token: string
  channelId: string
  userId: number
}
