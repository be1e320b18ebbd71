import { randomBytes } from 'node:crypto'
import {
  type ChannelMember,
  type FromSignalingServer,
  maxCallMembers,
  type WebRtcSignal,
} from '../../src/platform/rtc/protocol'
import { UnackedMessages } from '../../src/platform/rtc/UnackedMessages'
import type { Collection, Store } from '../Store'
import { sha256Hex } from '../sha256Hex'

export interface Participant {
  channelId: string
  userId: number
}

/** One client's connection. */
export interface SignalingConnection {
  send(message: FromSignalingServer | Uint8Array): void
  /** Closes the connection for good: the client won't reconnect. */
  reject(options?: { isFull: boolean }): void
}

interface ParticipantSession {
  /** Chosen by the client. Joining with the same id resumes the session after a lost connection. */
  id: string
  /** Undefined while the connection is lost. */
  connection: SignalingConnection | undefined
  unackedMessages: UnackedMessages<FromSignalingServer>
  receivedSignalCount: number
  leaveTimer?: NodeJS.Timeout
}

export interface CallListener {
  /** The first user has joined. */
  onCallStart(participant: Participant): void
  /** The last user has left. */
  onCallEnd(participant: Participant): void
  onCaption(participant: Participant, text: string, isFinal: boolean): void
}

const tokenTtlMs = 24 * 3600 * 1000
/** How long a user with a lost connection can take to reconnect before the others are told that they left, in ms. */
const reconnectTimeout = 5000
/** Added to `reconnectTimeout` if nobody else is connected, because the client keeps trying to reconnect. */
const emptyCallTimeout = 25_000
/** How long all users can take to reconnect after a restart. Longer, because their retry delays have grown by then. */
const restartTimeout = 20_000
/** How long a bot waits for the first user. The one who invited the bot may never join. */
const botJoinTimeout = 60_000
/** Users with more unacked messages are disconnected. Joining a full call alone causes several hundred. */
const maxUnackedMessages = 1000

/** WebRTC signaling for voice calls. Tracks who is in which channel, but knows nothing about groups and accounts. */
export class SignalingServer {
  listener: CallListener = { onCallStart() {}, onCallEnd() {}, onCaption() {} }
  private readonly sessions = new Map<string, Map<number, ParticipantSession>>()
  /** The assistant and the transcription service in each channel. They may join before the first user. */
  private readonly bots = new Map<string, Set<number>>()
  private readonly tokens: Collection<Participant & { expiresAt: number }>
  /** The user who joined each call last, and its bots. Stored, so that calls survive a restart. */
  private readonly activeCalls: Collection<{ latest: number; services: number[] }>

  constructor(
    store: Store,
    private readonly iceServers: RTCIceServer[],
  ) {
    this.tokens = store.collection('calls.tokens')
    for (const [id, { expiresAt }] of this.tokens.entries())
      if (expiresAt < Date.now()) this.tokens.delete(id)
    this.activeCalls = store.collection('calls.running')
    for (const [channelId, { latest, services: bots }] of this.activeCalls.entries()) {
      this.bots.set(channelId, new Set(bots))
      setTimeout(() => this.closeIfEmpty({ channelId, userId: latest }), restartTimeout).unref()
    }
  }

  issueToken(participant: Participant): string {
    const token = randomBytes(24).toString('base64url')
    this.tokens.put(sha256Hex(token), { ...participant, expiresAt: Date.now() + tokenTtlMs })
    return token
  }

  /** Bots first. */
  participantIds(channelId: string): number[] {
    return [...this.botsIn(channelId), ...this.sessionsIn(channelId).keys()]
  }

  /**
   * Also false while all users have lost their connection, so that they get notifications for what is said in the call.
   */
  isInCall({ channelId, userId }: Participant): boolean {
    return this.sessionsIn(channelId).has(userId) && this.hasConnectedUsers(channelId)
  }

  /** Rejects the connection and returns false if the token is invalid or the channel is full. */
  join(
    connection: SignalingConnection,
    participant: Participant,
    token: string,
    sessionId: string,
    receivedCount: number,
  ): boolean {
    const { channelId, userId } = participant
    const storedToken = this.tokens.get(sha256Hex(token))
    const isTokenValid =
      storedToken?.channelId === channelId &&
      storedToken.userId === userId &&
      storedToken.expiresAt >= Date.now()
    if (!isTokenValid) {
      connection.reject()
      return false
    }
    const sessions = this.sessionsIn(channelId)
    const existing = sessions.get(userId)
    clearTimeout(existing?.leaveTimer)
    const isReconnecting = existing?.id === sessionId
    if (isReconnecting) {
      existing.connection = connection
      connection.send({
        kind: 'joined',
        others: [],
        isBack: true,
        iceServers: this.iceServers,
        heard: existing.receivedSignalCount,
      })
      const lostMessages = existing.unackedMessages.ack(receivedCount)
      for (const lostMessage of lostMessages) connection.send(lostMessage)
      return true
    }
    if (!existing && sessions.size === maxCallMembers) {
      connection.reject({ isFull: true })
      return false
    }
    // The user has joined again, for example on another device.
    existing?.connection?.reject()
    sessions.delete(userId)
    const bots = this.botsIn(channelId)
    const others = this.participantIds(channelId).map((userId) =>
      toGuest(userId, { isService: bots.has(userId) }),
    )
    sessions.set(userId, {
      id: sessionId,
      connection,
      unackedMessages: new UnackedMessages(),
      receivedSignalCount: 0,
    })
    this.sessions.set(channelId, sessions)
    connection.send({ kind: 'joined', others, isBack: false, iceServers: this.iceServers, heard: 0 })
    this.sendToOthers(participant, { kind: 'guestJoined', guest: toGuest(userId) })
    const isNewCall = !this.activeCalls.get(channelId)
    this.saveActiveCall(channelId, userId)
    if (isNewCall) this.listener.onCallStart(participant)
    return true
  }

  /**
   * Removes a user who hung up or closed the page. Others may just have lost their network, so they get time to
   * reconnect.
   */
  handleClose(connection: SignalingConnection, participant: Participant, hasHungUp: boolean): void {
    const session = this.sessionsIn(participant.channelId).get(participant.userId)
    if (session?.connection !== connection) return
    session.connection = undefined
    if (hasHungUp) this.leave(participant)
    else
      session.leaveTimer = setTimeout(
        () => this.handleLostConnection(participant, session),
        reconnectTimeout,
      ).unref()
  }

  /** Disconnects a user who isn't allowed in the channel anymore, and revokes their tokens for it. */
  expel(participant: Participant): void {
    const { channelId, userId } = participant
    for (const [id, token] of this.tokens.entries())
      if (token.channelId === channelId && token.userId === userId) this.tokens.delete(id)
    this.disconnectUser(participant)
  }

  /** Expels the user from all channels. */
  signOut(userId: number): void {
    for (const participant of this.tokens.all()) if (participant.userId === userId) this.expel(participant)
  }

  /**
   * Lets both sides drop the messages that have arrived: `receivedCount` is how many the client has received, and the
   * result is how many of its signals have arrived here.
   */
  acknowledge(
    connection: SignalingConnection,
    { channelId, userId }: Participant,
    receivedCount: number,
  ): number {
    const session = this.sessionsIn(channelId).get(userId)
    if (session?.connection !== connection) return 0
    session.unackedMessages.ack(receivedCount)
    return session.receivedSignalCount
  }

  forwardSignal(connection: SignalingConnection, from: Participant, to: number, signal: WebRtcSignal): void {
    const sender = this.sessionsIn(from.channelId).get(from.userId)
    // Ignore signals from a connection that has been replaced: the client sends them again over the new one.
    if (sender?.connection !== connection) return
    sender.receivedSignalCount++
    this.sendTo({ channelId: from.channelId, userId: to }, { kind: 'signal', from: from.userId, signal })
  }

  broadcastSubtitles(channelId: string, bytes: Uint8Array): void {
    // Users who are reconnecting miss these bytes: subtitles are useless later.
    for (const { connection } of this.sessionsIn(channelId).values()) connection?.send(bytes)
  }

  addBot(channelId: string, userId: number): void {
    const bots = this.botsIn(channelId)
    if (bots.has(userId)) return
    this.bots.set(channelId, bots.add(userId))
    this.saveActiveCall(channelId)
    this.sendToOthers(
      { channelId, userId },
      { kind: 'guestJoined', guest: toGuest(userId, { isService: true }) },
    )
    setTimeout(() => {
      const isUnused = this.bots.get(channelId) === bots && !this.activeCalls.get(channelId)
      if (isUnused) this.bots.delete(channelId)
    }, botJoinTimeout).unref()
  }

  removeBot(channelId: string, userId: number): void {
    const bots = this.botsIn(channelId)
    if (!bots.delete(userId)) return
    if (!bots.size) this.bots.delete(channelId)
    this.saveActiveCall(channelId)
    this.sendToOthers({ channelId, userId }, { kind: 'guestLeft', userId })
  }

  private disconnectUser(participant: Participant): void {
    const session = this.sessionsIn(participant.channelId).get(participant.userId)
    if (!session) return
    clearTimeout(session.leaveTimer)
    session.connection?.reject()
    this.leave(participant)
  }

  /**
   * Without other connected users, keeps the user in the call for longer, so that somebody who is answering finds them.
   */
  private handleLostConnection(participant: Participant, session: ParticipantSession): void {
    if (this.hasConnectedUsers(participant.channelId)) this.leave(participant)
    else session.leaveTimer = setTimeout(() => this.leave(participant), emptyCallTimeout).unref()
  }

  private leave(participant: Participant): void {
    this.sessionsIn(participant.channelId).delete(participant.userId)
    this.sendToOthers(participant, { kind: 'guestLeft', userId: participant.userId })
    this.closeIfEmpty(participant)
  }

  /** Ends the call if no users are left, even if bots are. */
  private closeIfEmpty(lastParticipant: Participant): void {
    const { channelId } = lastParticipant
    if (this.sessionsIn(channelId).size > 0 || !this.activeCalls.get(channelId)) return
    this.sessions.delete(channelId)
    this.bots.delete(channelId)
    this.activeCalls.delete(channelId)
    this.listener.onCallEnd(lastParticipant)
  }

  /** A call only becomes active with its first user, even if bots are there before. */
  private saveActiveCall(channelId: string, latest = this.activeCalls.get(channelId)?.latest): void {
    if (latest) this.activeCalls.put(channelId, { latest, services: [...this.botsIn(channelId)] })
  }

  private sendToOthers({ channelId, userId }: Participant, message: FromSignalingServer): void {
    for (const id of this.sessionsIn(channelId).keys())
      if (id !== userId) this.sendTo({ channelId, userId: id }, message)
  }

  private sendTo(participant: Participant, message: FromSignalingServer): void {
    const session = this.sessionsIn(participant.channelId).get(participant.userId)
    if (!session) return
    session.unackedMessages.add(message)
    session.connection?.send(message)
    if (session.unackedMessages.size > maxUnackedMessages) this.disconnectUser(participant)
  }

  private hasConnectedUsers(channelId: string): boolean {
    return [...this.sessionsIn(channelId).values()].some(({ connection }) => connection)
  }

  private sessionsIn(channelId: string): Map<number, ParticipantSession> {
    return this.sessions.get(channelId) ?? new Map()
  }

  private botsIn(channelId: string): Set<number> {
    return this.bots.get(channelId) ?? new Set()
  }
}

const toGuest = (userId: number, { isService = false } = {}): ChannelMember => ({ userId, isService })
