import { isOnIPhone } from '../device/isOnIPhone'
import { appLifecycle } from '../lifecycle/appLifecycle'
import { levelOf, type MicrophoneLevel } from '../media/microphoneLevel'
import { MeetingPoint } from './MeetingPoint'
import { Microphone } from './Microphone'
import { Peer } from './Peer'
import type { FromMeetingPoint } from './protocol'
import { Speakers } from './Speakers'
import type { VoiceChannel, VoiceEvents, VoicePlace } from './VoiceChannel'

/** On the scale of `MicrophoneLevel`; less than that is the room. */
const voice = 0.5
const glance = 125

/** The voices go straight from browser to browser, each to each. */
export class WebVoiceChannel implements VoiceChannel {
  heardAt = Number.NEGATIVE_INFINITY
  private readonly guests = new Set<number>()
  private readonly peers = new Map<number, Peer>()
  private readonly input = new Microphone((track) => this.speakInto(track))
  private readonly speakers = new Speakers((userIds) => this.events?.speaking(userIds))
  private readonly glances = setInterval(() => this.listen(), glance)
  private readonly stopObserving = appLifecycle.observe((state) => state === 'resumed' && this.backInSight())
  private meetingPoint: MeetingPoint | undefined
  private level: MicrophoneLevel | undefined
  private iceServers: RTCIceServer[] = []
  private isMuted = false
  /** None any more once the user has left. */
  private events: VoiceEvents | undefined
  private settleJoin = { resolve() {}, reject(_: Error) {} }

  constructor(
    private readonly address: string,
    private readonly place: VoicePlace,
    events: VoiceEvents,
  ) {
    this.events = events
  }

  get microphone(): MediaStreamTrack | undefined {
    return this.input.track
  }

  join(): Promise<void> {
    void this.input.open()
    const join = { kind: 'join', ...this.place, stay: crypto.randomUUID() } as const
    this.meetingPoint = new MeetingPoint(this.address, join, {
      told: (message) => this.told(message),
      bytes: (bytes) => this.events?.message(bytes),
      connectionLost: () => this.events?.connectionChanged(false),
      ended: (reason) => {
        this.settleJoin.reject(new Error('The voice channel can not be entered'))
        this.events?.lost(reason)
      },
    })
    return new Promise((resolve, reject) => {
      this.settleJoin = { resolve, reject }
    })
  }

  leave(lastWords?: Promise<void>): void {
    this.events = undefined
    clearInterval(this.glances)
    this.stopObserving()
    if (lastWords) void lastWords.then(() => this.meetingPoint?.close())
    else this.meetingPoint?.close()
    this.input.close()
    this.level?.close()
    for (const peer of this.peers.values()) peer.close()
    this.peers.clear()
    this.settleJoin.reject(new Error('The user has left'))
  }

  async setMuted(isMuted: boolean): Promise<boolean> {
    this.isMuted = isMuted
    if (this.microphone) this.microphone.enabled = !isMuted
    return isMuted || this.microphone !== undefined || this.input.open()
  }

  caption(text: string, isFinal: boolean): void {
    this.meetingPoint?.send({ kind: 'caption', text, isFinal })
  }

  private told(message: FromMeetingPoint): void {
    if (!this.events) return
    if (message.kind === 'joined') this.joined(message)
    if (message.kind === 'guestJoined') this.guestJoined(message.guest.userId)
    if (message.kind === 'guestLeft') this.guestLeft(message.userId)
    if (message.kind === 'signal') this.peer(message.from).take(message.signal)
  }

  private joined({ others, isBack, iceServers }: FromMeetingPoint & { kind: 'joined' }): void {
    this.iceServers = iceServers
    this.settleJoin.resolve()
    this.events?.connectionChanged(true)
    if (isBack) {
      for (const peer of this.peers.values()) peer.mend()
      return
    }
    const present = new Set(others.map(({ userId }) => userId))
    for (const userId of this.guests) if (!present.has(userId)) this.guestLeft(userId)
    for (const { userId, isService } of others) {
      this.guestJoined(userId)
      if (!isService) this.peer(userId).call()
    }
  }

  private guestJoined(userId: number): void {
    // Who comes anew knows nothing of the way that there was.
    this.hangUp(userId)
    if (this.guests.has(userId)) return
    this.guests.add(userId)
    this.events?.personJoined(userId)
  }

  private guestLeft(userId: number): void {
    this.hangUp(userId)
    this.guests.delete(userId)
    this.events?.personLeft(userId)
  }

  private peer(userId: number): Peer {
    const known = this.peers.get(userId)
    if (known) return known
    const peer = new Peer(
      this.iceServers,
      (signal) => this.meetingPoint?.signal(userId, signal),
      this.microphone,
    )
    this.peers.set(userId, peer)
    return peer
  }

  private hangUp(userId: number): void {
    this.peers.get(userId)?.close()
    this.peers.delete(userId)
  }

  private speakInto(track: MediaStreamTrack | undefined): void {
    if (track) track.enabled = !this.isMuted
    for (const peer of this.peers.values()) peer.speakInto(track)
    this.level?.close()
    this.level = track && levelOf(new MediaStream([track]))
    this.events?.microphoneChanged(track !== undefined)
  }

  /** After a phone call, an iPhone may leave the others silent, and the microphone dead. */
  private backInSight(): void {
    if (!isOnIPhone()) return
    for (const peer of this.peers.values()) peer.play()
    void this.input.revive()
  }

  private listen(): void {
    const loud = [...this.peers].flatMap(([userId, peer]) => (peer.hear() ? userId : []))
    const level = this.level?.read() ?? 0
    if (level > 0) this.heardAt = performance.now()
    if (level > voice && !this.isMuted) loud.push(this.place.userId)
    this.speakers.hear(loud)
  }
}
