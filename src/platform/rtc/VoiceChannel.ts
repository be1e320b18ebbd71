export interface VoiceEvents {
  /** Also for those who were there first. */
  memberJoined(userId: number): void
  memberLeft(userId: number): void
  /** Whose voice is heard now, the user's own included. Told when that changes. */
  speakersChanged(userIds: number[]): void
  /** A service in the channel tells everybody something. */
  message(bytes: Uint8Array): void
  /** False while the way to the others is lost, and looked for. */
  connectionChanged(isConnected: boolean): void
  disconnected(reason: DisconnectReason): void
  /** The microphone was refused, pulled out or taken by another app, or is there again. */
  microphoneChanged(isOpen: boolean): void
}

/**
 * The way was not found again; the user is sent away, for another device of theirs or because they may not be there; or
 * there was no room for them.
 */
export type DisconnectReason = 'unreachable' | 'sentAway' | 'full'

/** A person's place in a voice channel. */
export interface VoiceChannel {
  /** Settled as soon as the user is in; the microphone may follow. Rejects when the channel can't be entered. */
  join(): Promise<void>
  /**
   * At any time, also while joining. The microphone is closed when it returns, and no event comes any more. The others
   * are told once the user's `lastWords` have gone out.
   */
  leave(lastWords?: Promise<void>): void
  /** False when there is no microphone to be had. */
  setMuted(isMuted: boolean): Promise<boolean>
  /** What the user says, in writing: for a service that can't hear it by itself. */
  sendCaption(text: string, isFinal: boolean): void
  /** For a recogniser of speech. */
  readonly microphone: MediaStreamTrack | undefined
  /** When the microphone has last given any sound, be it the room's; on the clock of `performance.now()`. */
  readonly lastSoundAt: number
}

/** The way into voice channels, where people hear each other. */
export interface VoiceService {
  open(place: VoiceChannelTarget, events: VoiceEvents): VoiceChannel
}

export interface VoiceChannelTarget {
  token: string
  channelId: string
  userId: number
}
