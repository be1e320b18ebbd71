/*
 * Keeps one user's stay in a voice call. Signaling messages enter through `handleMessage`, which
 * updates the member list and the peers, while the microphone's track goes to each peer and to a
 * level meter. A timer polls speech and connection state, because these are read rather than
 * announced. Timer and lifecycle observer start with the construction, before `join`, so only
 * `leave` releases them. Results reach the caller through `events`, whose absence marks the stay
 * as over.
 */
import { isIOS } from '../device/isIOS'
import { appLifecycle } from '../lifecycle/appLifecycle'
import { type AudioLevelMeter, createAudioLevelMeter, minSpeechLevel } from '../media/audioLevelMeter'
import { ActiveSpeakers } from './ActiveSpeakers'
import { Microphone } from './Microphone'
import { Peer } from './Peer'
import type { FromSignalingServer } from './protocol'
import { SignalingClient } from './SignalingClient'
import type { VoiceChannel, VoiceChannelTarget, VoiceEvents } from './VoiceChannel'

/**
 * In milliseconds, so speakers and connection are checked 8 times a second.
 */
const pollInterval = 125

/** Full mesh: each member has a direct WebRTC connection to every other member. */
export class WebVoiceChannel implements VoiceChannel {
  /**
   * On the clock of `performance.now()`. Until the first sound, the time since the last one is
   * therefore infinite.
   */
  lastSoundAt = Number.NEGATIVE_INFINITY
  /**
   * Wider than `peers`: services are listed here, but `handleJoined` starts no connection to them.
   */
  private readonly memberIds = new Set<number>()
  private readonly peers = new Map<number, Peer>()
  private readonly microphoneInput = new Microphone((track) => this.setMicrophoneTrack(track))
  private readonly speakers = new ActiveSpeakers((userIds) => this.events?.speakersChanged(userIds))
  private readonly pollTimer = setInterval(() => {
    this.detectSpeakers()
    this.checkConnection()
  }, pollInterval)
  private readonly stopObserving = appLifecycle.observe(
    (state) => state === 'resumed' && this.handleAppResumed(),
  )
  private signaling: SignalingClient | undefined
  private levelMeter: AudioLevelMeter | undefined
  private iceServers: RTCIceServer[] = []
  private isMuted = false
  /**
   * Starts as true so that the polling doesn't report a lost connection while the first join is
   * still under way.
   */
  private isSignalingConnected = true
  /**
   * The state last reported, so that `checkConnection` only sends an event when it changes.
   */
  private isConnected = true
  /** Undefined once the user has left. */
  private events: VoiceEvents | undefined
  /**
   * Does nothing until `join` replaces it, so `leave` can be called without a preceding `join`.
   */
  private settleJoin = { resolve() {}, reject(_: Error) {} }

  constructor(
    private readonly signalingUrl: string,
    private readonly target: VoiceChannelTarget,
    events: VoiceEvents,
  ) {
    this.events = events
  }

  get microphone(): MediaStreamTrack | undefined {
    return this.microphoneInput.track
  }

  join(): Promise<void> {
    // Not awaited: joining doesn't depend on the microphone, whose track arrives later through
    // `setMicrophoneTrack`.
    void this.microphoneInput.open()
    const join = { kind: 'join', ...this.target, stay: crypto.randomUUID() } as const
    this.signaling = new SignalingClient(this.signalingUrl, join, {
      onMessage: (message) => this.handleMessage(message),
      onBytes: (bytes) => this.events?.message(bytes),
      onConnectionLost: () => {
        this.isSignalingConnected = false
      },
      onEnd: (reason) => {
        // Has no effect once the join has succeeded, because a promise settles only once. Then
        // only the event below tells the caller.
        this.settleJoin.reject(new Error('Could not join the voice channel'))
        this.events?.disconnected(reason)
      },
    })
    return new Promise((resolve, reject) => {
      this.settleJoin = { resolve, reject }
    })
  }

  leave(lastWords?: Promise<void>): void {
    // Cleared first, so that the teardown below causes no events and a late signal can't create a
    // new peer in `handleMessage`.
    this.events = undefined
    clearInterval(this.pollTimer)
    this.stopObserving()
    // Keeps only the signaling open until `lastWords` resolves. Microphone and peers close without
    // waiting for it.
    if (lastWords) void lastWords.then(() => this.signaling?.close())
    else this.signaling?.close()
    this.microphoneInput.close()
    this.levelMeter?.close()
    for (const peer of this.peers.values()) peer.close()
    this.peers.clear()
    this.settleJoin.reject(new Error('The user has left'))
  }

  /**
   * Muting disables the track but keeps it, so unmuting needs no new one. The flag is stored even
   * without a track, and `setMicrophoneTrack` applies it to the next.
   */
  async setMuted(isMuted: boolean): Promise<boolean> {
    this.isMuted = isMuted
    if (this.microphone) this.microphone.enabled = !isMuted
    const needsMicrophone = !isMuted && this.microphone === undefined
    return needsMicrophone ? this.microphoneInput.open() : true
  }

  sendCaption(text: string, isFinal: boolean): void {
    this.signaling?.send({ kind: 'caption', text, isFinal })
  }

  private handleMessage(message: FromSignalingServer): void {
    if (!this.events) return
    if (message.kind === 'joined') this.handleJoined(message)
    if (message.kind === 'guestJoined') this.handleMemberJoined(message.guest.userId)
    if (message.kind === 'guestLeft') this.handleMemberLeft(message.userId)
    // The newcomer starts the connection, so for members already present, this first signal is
    // what creates the peer.
    if (message.kind === 'signal') this.getOrCreatePeer(message.from).handleSignal(message.signal)
  }

  private handleJoined({ others, isBack, iceServers }: FromSignalingServer & { kind: 'joined' }): void {
    // Must precede the peers created below, which receive these servers in their constructor.
    this.iceServers = iceServers
    this.settleJoin.resolve()
    this.isSignalingConnected = true
    // The others never saw this user leave, so members and peers stay valid and at most need a new
    // route.
    if (isBack) {
      for (const peer of this.peers.values()) peer.restartIceIfNeeded()
      return
    }
    // A new stay: reconcile with the list. If 1 and 2 were known and 2 and 3 are present, 1
    // leaves, 2 gets a new peer without an event, and 3 is announced.
    const presentIds = new Set(others.map(({ userId }) => userId))
    for (const userId of this.memberIds) if (!presentIds.has(userId)) this.handleMemberLeft(userId)
    for (const { userId, isService } of others) {
      this.handleMemberJoined(userId)
      if (!isService) this.getOrCreatePeer(userId).startConnection()
    }
  }

  private handleMemberJoined(userId: number): void {
    // A member who joins again has lost the previous connection.
    this.closePeer(userId)
    if (this.memberIds.has(userId)) return
    this.memberIds.add(userId)
    this.events?.memberJoined(userId)
  }

  private handleMemberLeft(userId: number): void {
    this.closePeer(userId)
    this.memberIds.delete(userId)
    this.events?.memberLeft(userId)
  }

  /**
   * A new peer starts with the current track, if there is one. Later changes reach it through
   * `setMicrophoneTrack`.
   */
  private getOrCreatePeer(userId: number): Peer {
    const existing = this.peers.get(userId)
    if (existing) return existing
    const peer = new Peer(
      this.iceServers,
      (signal) => this.signaling?.sendSignal(userId, signal),
      this.microphone,
    )
    this.peers.set(userId, peer)
    return peer
  }

  private closePeer(userId: number): void {
    this.peers.get(userId)?.close()
    this.peers.delete(userId)
  }

  private setMicrophoneTrack(track: MediaStreamTrack | undefined): void {
    // Set before the peers get the track, or a muted user could be heard briefly.
    if (track) track.enabled = !this.isMuted
    for (const peer of this.peers.values()) peer.setMicrophoneTrack(track)
    this.levelMeter?.close()
    this.levelMeter = track && createAudioLevelMeter(new MediaStream([track]))
    this.events?.microphoneChanged(track !== undefined)
  }

  /** After a phone call, iOS may leave the other members' audio paused and the microphone muted. */
  private handleAppResumed(): void {
    if (!isIOS()) return
    for (const peer of this.peers.values()) peer.play()
    void this.microphoneInput.reopenIfMuted()
  }

  /** While alone or only with the assistant, the user has no peers and needs none. */
  private checkConnection(): void {
    const peers = [...this.peers.values()]
    // `every` is true for an empty list, hence the length check. One unreachable peer out of two
    // still counts as connected; two out of two don't.
    const hasNoRoute = peers.length > 0 && peers.every(({ isUnreachable }) => isUnreachable)
    const isConnected = this.isSignalingConnected && !hasNoRoute
    if (isConnected === this.isConnected) return
    this.isConnected = isConnected
    this.events?.connectionChanged(isConnected)
  }

  private detectSpeakers(): void {
    const loudUserIds = [...this.peers].flatMap(([userId, peer]) => (peer.isSpeaking() ? userId : []))
    const level = this.levelMeter?.read() ?? 0
    // Any sound counts here, even if it is too quiet to mark the user as a speaker below.
    if (level > 0) this.lastSoundAt = performance.now()
    if (level > minSpeechLevel && !this.isMuted) loudUserIds.push(this.target.userId)
    this.speakers.update(loudUserIds)
  }
}
