import { randomBytes } from 'node:crypto'
import {
  type ChannelMember,
  type FromSignalingServer,
  maxCallMembers,
  type Signal,
} from '../../src/platform/rtc/protocol'
import { UnackedMessages } from '../../src/platform/rtc/UnackedMessages'
import { fingerprint } from '../fingerprint'
import type { Collection, Store } from '../Store'

export interface Participant {
  channelId: string
  userId: number
}

/** One client's connection. */
export interface VoiceConnection {
  send(message: FromSignalingServer | Uint8Array): void
  /** For good: the client won't try again. */
  reject(isFull?: boolean): void
}

interface ParticipantSession {
  /** The client's own name for it. */
  id: string
  /** None while the connection is lost. */
  connection: VoiceConnection | undefined
  unackedMessages: UnackedMessages<FromSignalingServer>
  /** So many signals have come from the client. */
  receivedSignals: number
  leaveTimer?: NodeJS.Timeout
}

export interface VoiceListener {
  /** The first has come. */
  onCallStart(place: Participant): void
  /** The last has gone. */
  onCallEnd(place: Participant): void
  onCaption(place: Participant, text: string, isFinal: boolean): void
}

const tokenTtlMs = 24 * 3600 * 1000
/** Who has lost the connection may take so long to come back before the others hear of it. */
const reconnectTimeout = 5000
/** Where nobody else is, the call waits for them longer: they go on looking for it. */
const emptyCallTimeout = 25_000
/** The same for all who were there when the program ended: the waits between their attempts have grown. */
const restartTimeout = 20_000
/** Whoever has asked a service into a call may never enter it: so long it waits for somebody. */
const serviceJoinTimeout = 60_000
/** So many messages may be on their way to somebody. Whoever joins a full call is told some hundreds at once. */
const maxUnackedMessages = 1000

/** The voice service: where the members of a channel find each other. It knows nothing of groups and accounts. */
export class VoiceChannels {
  listener: VoiceListener = { onCallStart() {}, onCallEnd() {}, onCaption() {} }
  private readonly sessions = new Map<string, Map<number, ParticipantSession>>()
  /** May be there before anybody else. */
  private readonly services = new Map<string, Set<number>>()
  private readonly tokens: Collection<Participant & { expiresAt: number }>
  /** Who came last into a channel, and which services are there: calls outlive a restart. */
  private readonly activeCalls: Collection<{ latest: number; services: number[] }>

  constructor(
    store: Store,
    private readonly iceServers: RTCIceServer[],
  ) {
    this.tokens = store.collection('calls.tokens')
    for (const [id, { expiresAt }] of this.tokens.entries())
      if (expiresAt < Date.now()) this.tokens.delete(id)
    this.activeCalls = store.collection('calls.running')
    for (const [channelId, { latest, services }] of this.activeCalls.entries()) {
      this.services.set(channelId, new Set(services))
      setTimeout(() => this.closeIfEmpty({ channelId, userId: latest }), restartTimeout).unref()
    }
  }

  issueToken(place: Participant): string {
    const token = randomBytes(24).toString('base64url')
    this.tokens.put(fingerprint(token), { ...place, expiresAt: Date.now() + tokenTtlMs })
    return token
  }

  /** Services first. */
  userIds(channelId: string): number[] {
    return [...this.servicesIn(channelId), ...this.sessionsIn(channelId).keys()]
  }

  /** Where everybody has lost their line, the call only waits for them. */
  isInCall({ channelId, userId }: Participant): boolean {
    return this.sessionsIn(channelId).has(userId) && this.hasConnectedUsers(channelId)
  }

  /** False, and the client knows, when the token doesn't open this place, or `mostPeople` are there. */
  join(
    connection: VoiceConnection,
    place: Participant,
    token: string,
    stayId: string,
    heard: number,
  ): boolean {
    const { channelId, userId } = place
    const allowed = this.tokens.get(fingerprint(token))
    if (allowed?.channelId !== channelId || allowed.userId !== userId || allowed.expiresAt < Date.now()) {
      connection.reject()
      return false
    }
    const people = this.sessionsIn(channelId)
    const present = people.get(userId)
    clearTimeout(present?.leaveTimer)
    if (present?.id === stayId) {
      present.connection = connection
      connection.send({
        kind: 'joined',
        others: [],
        isBack: true,
        iceServers: this.iceServers,
        heard: present.receivedSignals,
      })
      for (const message of present.unackedMessages.ack(heard)) connection.send(message)
      return true
    }
    if (!present && people.size === maxCallMembers) {
      connection.reject(true)
      return false
    }
    present?.connection?.reject()
    people.delete(userId)
    const services = this.servicesIn(channelId)
    const others = this.userIds(channelId).map((userId) => toGuest(userId, services.has(userId)))
    people.set(userId, {
      id: stayId,
      connection,
      unackedMessages: new UnackedMessages(),
      receivedSignals: 0,
    })
    this.sessions.set(channelId, people)
    connection.send({ kind: 'joined', others, isBack: false, iceServers: this.iceServers, heard: 0 })
    this.sendToOthers(place, { kind: 'guestJoined', guest: toGuest(userId) })
    const isNew = !this.activeCalls.get(channelId)
    this.saveActiveCall(channelId, userId)
    if (isNew) this.listener.onCallStart(place)
    return true
  }

  /** Without a word of farewell, the phone may just have lost its network. */
  hangUp(line: VoiceConnection, place: Participant, hasSaidGoodbye: boolean): void {
    const stay = this.sessionsIn(place.channelId).get(place.userId)
    if (stay?.connection !== line) return
    stay.connection = undefined
    if (hasSaidGoodbye) this.leave(place)
    else stay.leaveTimer = setTimeout(() => this.handleLostConnection(place, stay), reconnectTimeout).unref()
  }

  /** Somebody may not be here any longer, nor come back with an earlier token. */
  expel(place: Participant): void {
    const { channelId, userId } = place
    for (const [id, token] of this.tokens.entries())
      if (token.channelId === channelId && token.userId === userId) this.tokens.delete(id)
    this.disconnectUser(place)
  }

  /** The same wherever a token lets this person in. */
  signOut(userId: number): void {
    for (const place of this.tokens.all()) if (place.userId === userId) this.expel(place)
  }

  /** The client has heard so many messages; answers how many of its signals have come. */
  acknowledge(line: VoiceConnection, { channelId, userId }: Participant, heard: number): number {
    const stay = this.sessionsIn(channelId).get(userId)
    if (stay?.connection !== line) return 0
    stay.unackedMessages.ack(heard)
    return stay.receivedSignals
  }

  forwardSignal(line: VoiceConnection, from: Participant, to: number, signal: Signal): void {
    const sender = this.sessionsIn(from.channelId).get(from.userId)
    // Along the connection before this one it comes a second time.
    if (sender?.connection !== line) return
    sender.receivedSignals++
    this.sendTo({ channelId: from.channelId, userId: to }, { kind: 'signal', from: from.userId, signal })
  }

  broadcast(channelId: string, bytes: Uint8Array): void {
    // Words that nobody could hear when they were said are of no use later.
    for (const { connection } of this.sessionsIn(channelId).values()) connection?.send(bytes)
  }

  addService(channelId: string, userId: number): void {
    const services = this.servicesIn(channelId)
    if (services.has(userId)) return
    this.services.set(channelId, services.add(userId))
    this.saveActiveCall(channelId)
    this.sendToOthers({ channelId, userId }, { kind: 'guestJoined', guest: toGuest(userId, true) })
    setTimeout(() => {
      const isWaiting = this.services.get(channelId) === services && !this.activeCalls.get(channelId)
      if (isWaiting) this.services.delete(channelId)
    }, serviceJoinTimeout).unref()
  }

  removeService(channelId: string, userId: number): void {
    const services = this.servicesIn(channelId)
    if (!services.delete(userId)) return
    if (!services.size) this.services.delete(channelId)
    this.saveActiveCall(channelId)
    this.sendToOthers({ channelId, userId }, { kind: 'guestLeft', userId })
  }

  private disconnectUser(place: Participant): void {
    const stay = this.sessionsIn(place.channelId).get(place.userId)
    if (!stay) return
    clearTimeout(stay.leaveTimer)
    stay.connection?.reject()
    this.leave(place)
  }

  /** Whoever answers them just now still finds them there. */
  private handleLostConnection(place: Participant, stay: ParticipantSession): void {
    if (this.hasConnectedUsers(place.channelId)) this.leave(place)
    else stay.leaveTimer = setTimeout(() => this.leave(place), emptyCallTimeout).unref()
  }

  private leave(place: Participant): void {
    this.sessionsIn(place.channelId).delete(place.userId)
    this.sendToOthers(place, { kind: 'guestLeft', userId: place.userId })
    this.closeIfEmpty(place)
  }

  private closeIfEmpty(latest: Participant): void {
    const { channelId } = latest
    if (this.sessionsIn(channelId).size > 0 || !this.activeCalls.get(channelId)) return
    this.sessions.delete(channelId)
    this.services.delete(channelId)
    this.activeCalls.delete(channelId)
    this.listener.onCallEnd(latest)
  }

  /** Nothing while only services are there: they may come first. */
  private saveActiveCall(channelId: string, latest = this.activeCalls.get(channelId)?.latest): void {
    if (latest) this.activeCalls.put(channelId, { latest, services: [...this.servicesIn(channelId)] })
  }

  private sendToOthers({ channelId, userId }: Participant, message: FromSignalingServer): void {
    for (const id of this.sessionsIn(channelId).keys())
      if (id !== userId) this.sendTo({ channelId, userId: id }, message)
  }

  private sendTo(place: Participant, message: FromSignalingServer): void {
    const stay = this.sessionsIn(place.channelId).get(place.userId)
    if (!stay) return
    stay.unackedMessages.add(message)
    stay.connection?.send(message)
    if (stay.unackedMessages.size > maxUnackedMessages) this.disconnectUser(place)
  }

  private hasConnectedUsers(channelId: string): boolean {
    return [...this.sessionsIn(channelId).values()].some(({ connection }) => connection)
  }

  private sessionsIn(channelId: string): Map<number, ParticipantSession> {
    return this.sessions.get(channelId) ?? new Map()
  }

  private servicesIn(channelId: string): Set<number> {
    return this.services.get(channelId) ?? new Set()
  }
}

const toGuest = (userId: number, isService = false): ChannelMember => ({ userId, isService })
