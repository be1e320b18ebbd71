import { createHash, randomBytes } from 'node:crypto'
import type { FromMeetingPoint, Guest, Signal } from '../../src/platform/rtc/protocol'
import type { Collection, Store } from '../Store'

export interface Place {
  channelId: string
  userId: number
}

/** One client's connection. */
export interface Line {
  tell(message: FromMeetingPoint | Uint8Array): void
  /** For good: the client won't try again. */
  refuse(): void
}

interface Stay {
  /** The client's own name for it. */
  id: string
  /** None while the connection is lost. */
  line: Line | undefined
  /** What happened meanwhile. */
  missed: (FromMeetingPoint | Uint8Array)[]
  farewell?: NodeJS.Timeout
}

export interface VoiceListener {
  /** The first has come. */
  opened(place: Place): void
  /** The last has gone. */
  closed(place: Place): void
  said(place: Place, text: string, isFinal: boolean): void
}

const mostPeople = 8
const tokenLifetime = 24 * 3600 * 1000
/** Who has lost the connection may take so long to come back before the others hear of it. */
const grace = 5000
/** The same for all who were there when the program ended: the waits between their attempts have grown. */
const graceAtStart = 20_000

/** The voice service: where the members of a channel find each other. It knows nothing of groups and accounts. */
export class VoiceChannels {
  listener: VoiceListener = { opened() {}, closed() {}, said() {} }
  private readonly people = new Map<string, Map<number, Stay>>()
  /** May be there before anybody else. */
  private readonly services = new Map<string, Set<number>>()
  private readonly tokens: Collection<Place & { expiresAt: number }>
  /** Who came last into a channel, and which services are there: calls outlive a restart. */
  private readonly running: Collection<{ latest: number; services: number[] }>

  constructor(
    store: Store,
    private readonly iceServers: RTCIceServer[],
  ) {
    this.tokens = store.collection('calls.tokens')
    for (const [id, { expiresAt }] of this.tokens.entries())
      if (expiresAt < Date.now()) this.tokens.delete(id)
    this.running = store.collection('calls.running')
    for (const [channelId, { latest, services }] of this.running.entries()) {
      this.services.set(channelId, new Set(services))
      setTimeout(() => this.closeIfEmpty({ channelId, userId: latest }), graceAtStart).unref()
    }
  }

  issueToken(place: Place): string {
    const token = randomBytes(24).toString('base64url')
    this.tokens.put(fingerprint(token), { ...place, expiresAt: Date.now() + tokenLifetime })
    return token
  }

  /** Services first. */
  userIds(channelId: string): number[] {
    return [...this.servicesIn(channelId), ...this.peopleIn(channelId).keys()]
  }

  /** False when the token doesn't open this place, or eight people are there. */
  join(line: Line, place: Place, token: string, stayId: string): boolean {
    const { channelId, userId } = place
    const allowed = this.tokens.get(fingerprint(token))
    if (allowed?.channelId !== channelId || allowed.userId !== userId || allowed.expiresAt < Date.now())
      return false
    const people = this.peopleIn(channelId)
    const present = people.get(userId)
    clearTimeout(present?.farewell)
    if (present?.id === stayId) {
      line.tell({ kind: 'joined', others: [], isBack: true, iceServers: this.iceServers })
      for (const message of present.missed) line.tell(message)
      people.set(userId, { id: stayId, line, missed: [] })
      return true
    }
    if (!present && people.size === mostPeople) return false
    present?.line?.refuse()
    people.delete(userId)
    const services = this.servicesIn(channelId)
    const others = this.userIds(channelId).map((userId) => guest(userId, services.has(userId)))
    people.set(userId, { id: stayId, line, missed: [] })
    this.people.set(channelId, people)
    line.tell({ kind: 'joined', others, isBack: false, iceServers: this.iceServers })
    this.tellOthers(place, { kind: 'guestJoined', guest: guest(userId) })
    const isNew = !this.running.get(channelId)
    this.remember(channelId, userId)
    if (isNew) this.listener.opened(place)
    return true
  }

  /** Without a word of farewell, the phone may just have lost its network. */
  hangUp(line: Line, place: Place, hasSaidGoodbye: boolean): void {
    const stay = this.peopleIn(place.channelId).get(place.userId)
    if (stay?.line !== line) return
    stay.line = undefined
    if (hasSaidGoodbye) this.leave(place)
    else stay.farewell = setTimeout(() => this.leave(place), grace).unref()
  }

  signal(from: Place, to: number, signal: Signal): void {
    const stay = this.peopleIn(from.channelId).get(to)
    if (stay) tell(stay, { kind: 'signal', from: from.userId, signal })
  }

  tellAll(channelId: string, bytes: Uint8Array): void {
    // Words that nobody could hear when they were said are of no use later.
    for (const { line } of this.peopleIn(channelId).values()) line?.tell(bytes)
  }

  addService(channelId: string, userId: number): void {
    const services = this.servicesIn(channelId)
    if (services.has(userId)) return
    this.services.set(channelId, services.add(userId))
    this.remember(channelId)
    this.tellOthers({ channelId, userId }, { kind: 'guestJoined', guest: guest(userId, true) })
  }

  removeService(channelId: string, userId: number): void {
    if (!this.servicesIn(channelId).delete(userId)) return
    this.remember(channelId)
    this.tellOthers({ channelId, userId }, { kind: 'guestLeft', userId })
  }

  private leave(place: Place): void {
    this.peopleIn(place.channelId).delete(place.userId)
    this.tellOthers(place, { kind: 'guestLeft', userId: place.userId })
    this.closeIfEmpty(place)
  }

  private closeIfEmpty(latest: Place): void {
    const { channelId } = latest
    if (this.peopleIn(channelId).size > 0 || !this.running.get(channelId)) return
    this.people.delete(channelId)
    this.services.delete(channelId)
    this.running.delete(channelId)
    this.listener.closed(latest)
  }

  /** Nothing while only services are there: they may come first. */
  private remember(channelId: string, latest = this.running.get(channelId)?.latest): void {
    if (latest) this.running.put(channelId, { latest, services: [...this.servicesIn(channelId)] })
  }

  private tellOthers({ channelId, userId }: Place, message: FromMeetingPoint): void {
    for (const [id, stay] of this.peopleIn(channelId)) if (id !== userId) tell(stay, message)
  }

  private peopleIn(channelId: string): Map<number, Stay> {
    return this.people.get(channelId) ?? new Map()
  }

  private servicesIn(channelId: string): Set<number> {
    return this.services.get(channelId) ?? new Set()
  }
}

const guest = (userId: number, isService = false): Guest => ({ userId, isService })

function tell({ line, missed }: Stay, message: FromMeetingPoint): void {
  if (line) line.tell(message)
  else missed.push(message)
}

/** What is kept of a token: enough to know it again, not enough to use it. */
const fingerprint = (token: string) => createHash('sha256').update(token).digest('hex')
