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

/** The voice service: where the members of a channel find each other. It knows nothing of groups and accounts. */
export class VoiceChannels {
  listener: VoiceListener = { opened() {}, closed() {}, said() {} }
  private readonly people = new Map<string, Map<number, Stay>>()
  /** May be there before anybody else. */
  private readonly services = new Map<string, Set<number>>()
  private readonly tokens: Collection<Place & { expiresAt: number }>

  constructor(
    store: Store,
    private readonly iceServers: RTCIceServer[],
  ) {
    this.tokens = store.collection('calls.tokens')
    for (const [id, { expiresAt }] of this.tokens.entries())
      if (expiresAt < Date.now()) this.tokens.delete(id)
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
    if (!present && people.size === 1) this.listener.opened(place)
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
    this.tellOthers({ channelId, userId }, { kind: 'guestJoined', guest: guest(userId, true) })
  }

  removeService(channelId: string, userId: number): void {
    if (!this.servicesIn(channelId).delete(userId)) return
    this.tellOthers({ channelId, userId }, { kind: 'guestLeft', userId })
  }

  private leave(place: Place): void {
    const people = this.peopleIn(place.channelId)
    people.delete(place.userId)
    this.tellOthers(place, { kind: 'guestLeft', userId: place.userId })
    if (people.size > 0) return
    this.people.delete(place.channelId)
    this.services.delete(place.channelId)
    this.listener.closed(place)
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
