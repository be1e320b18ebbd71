import { randomBytes } from 'node:crypto'
import { type FromMeetingPoint, type Guest, mostPeople, type Signal } from '../../src/platform/rtc/protocol'
import { Underway } from '../../src/platform/rtc/Underway'
import { fingerprint } from '../fingerprint'
import type { Collection, Store } from '../Store'

export interface Place {
  channelId: string
  userId: number
}

/** One client's connection. */
export interface Line {
  tell(message: FromMeetingPoint | Uint8Array): void
  /** For good: the client won't try again. */
  refuse(isFull?: boolean): void
}

interface Stay {
  /** The client's own name for it. */
  id: string
  /** None while the connection is lost. */
  line: Line | undefined
  told: Underway<FromMeetingPoint>
  /** So many signals have come from the client. */
  heard: number
  farewell?: NodeJS.Timeout
}

export interface VoiceListener {
  /** The first has come. */
  opened(place: Place): void
  /** The last has gone. */
  closed(place: Place): void
  said(place: Place, text: string, isFinal: boolean): void
}

const tokenLifetime = 24 * 3600 * 1000
/** Who has lost the connection may take so long to come back before the others hear of it. */
const grace = 5000
/** Where nobody else is, the call waits for them longer: they go on looking for it. */
const patience = 25_000
/** The same for all who were there when the program ended: the waits between their attempts have grown. */
const graceAtStart = 20_000
/** Whoever has asked a service into a call may never enter it: so long it waits for somebody. */
const patienceOfServices = 60_000
/** So many messages may be on their way to somebody. Whoever joins a full call is told some hundreds at once. */
const mostUnconfirmed = 1000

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

  /** Where everybody has lost their line, the call only waits for them. */
  isTakingPart({ channelId, userId }: Place): boolean {
    return this.peopleIn(channelId).has(userId) && this.isAnybodyOnLine(channelId)
  }

  /** False, and the client knows, when the token doesn't open this place, or `mostPeople` are there. */
  join(line: Line, place: Place, token: string, stayId: string, heard: number): boolean {
    const { channelId, userId } = place
    const allowed = this.tokens.get(fingerprint(token))
    if (allowed?.channelId !== channelId || allowed.userId !== userId || allowed.expiresAt < Date.now()) {
      line.refuse()
      return false
    }
    const people = this.peopleIn(channelId)
    const present = people.get(userId)
    clearTimeout(present?.farewell)
    if (present?.id === stayId) {
      present.line = line
      line.tell({
        kind: 'joined',
        others: [],
        isBack: true,
        iceServers: this.iceServers,
        heard: present.heard,
      })
      for (const message of present.told.confirm(heard)) line.tell(message)
      return true
    }
    if (!present && people.size === mostPeople) {
      line.refuse(true)
      return false
    }
    present?.line?.refuse()
    people.delete(userId)
    const services = this.servicesIn(channelId)
    const others = this.userIds(channelId).map((userId) => guest(userId, services.has(userId)))
    people.set(userId, { id: stayId, line, told: new Underway(), heard: 0 })
    this.people.set(channelId, people)
    line.tell({ kind: 'joined', others, isBack: false, iceServers: this.iceServers, heard: 0 })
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
    else stay.farewell = setTimeout(() => this.miss(place, stay), grace).unref()
  }

  /** Somebody may not be here any longer, nor come back with an earlier token. */
  expel(place: Place): void {
    const { channelId, userId } = place
    for (const [id, token] of this.tokens.entries())
      if (token.channelId === channelId && token.userId === userId) this.tokens.delete(id)
    this.sendAway(place)
  }

  /** The same wherever a token lets this person in. */
  signOut(userId: number): void {
    for (const place of this.tokens.all()) if (place.userId === userId) this.expel(place)
  }

  /** The client has heard so many messages; answers how many of its signals have come. */
  confirm(line: Line, { channelId, userId }: Place, heard: number): number {
    const stay = this.peopleIn(channelId).get(userId)
    if (stay?.line !== line) return 0
    stay.told.confirm(heard)
    return stay.heard
  }

  signal(line: Line, from: Place, to: number, signal: Signal): void {
    const sender = this.peopleIn(from.channelId).get(from.userId)
    // Along the connection before this one it comes a second time.
    if (sender?.line !== line) return
    sender.heard++
    this.tell({ channelId: from.channelId, userId: to }, { kind: 'signal', from: from.userId, signal })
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
    setTimeout(() => {
      const isWaiting = this.services.get(channelId) === services && !this.running.get(channelId)
      if (isWaiting) this.services.delete(channelId)
    }, patienceOfServices).unref()
  }

  removeService(channelId: string, userId: number): void {
    const services = this.servicesIn(channelId)
    if (!services.delete(userId)) return
    if (!services.size) this.services.delete(channelId)
    this.remember(channelId)
    this.tellOthers({ channelId, userId }, { kind: 'guestLeft', userId })
  }

  private sendAway(place: Place): void {
    const stay = this.peopleIn(place.channelId).get(place.userId)
    if (!stay) return
    clearTimeout(stay.farewell)
    stay.line?.refuse()
    this.leave(place)
  }

  /** Whoever answers them just now still finds them there. */
  private miss(place: Place, stay: Stay): void {
    if (this.isAnybodyOnLine(place.channelId)) this.leave(place)
    else stay.farewell = setTimeout(() => this.leave(place), patience).unref()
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
    for (const id of this.peopleIn(channelId).keys())
      if (id !== userId) this.tell({ channelId, userId: id }, message)
  }

  private tell(place: Place, message: FromMeetingPoint): void {
    const stay = this.peopleIn(place.channelId).get(place.userId)
    if (!stay) return
    stay.told.add(message)
    stay.line?.tell(message)
    if (stay.told.size > mostUnconfirmed) this.sendAway(place)
  }

  private isAnybodyOnLine(channelId: string): boolean {
    return [...this.peopleIn(channelId).values()].some(({ line }) => line)
  }

  private peopleIn(channelId: string): Map<number, Stay> {
    return this.people.get(channelId) ?? new Map()
  }

  private servicesIn(channelId: string): Set<number> {
    return this.services.get(channelId) ?? new Set()
  }
}

const guest = (userId: number, isService = false): Guest => ({ userId, isService })
