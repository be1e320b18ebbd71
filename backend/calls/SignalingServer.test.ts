/*
 * Runs `SignalingServer` on fake timers, so that waits of up to two minutes pass at once. Each
 * test starts with an empty store, a new server and an empty `log`, which the listener fills with
 * the starts and ends of calls. `joinCall` plays a client that records short summaries of what it
 * is sent, and the tests compare these in order.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type FromSignalingServer, maxCallMembers } from '../../src/platform/rtc/protocol'
import { Store } from '../Store'
import { SignalingServer } from './SignalingServer'

let signalingServer: SignalingServer
let log: string[]
let store: Store
beforeEach(() => {
  vi.useFakeTimers()
  store = new Store()
  log = []
  startService()
})
/**
 * A second call within a test acts as a restart: sessions in memory are gone, while the stored
 * tokens and active calls carry over, as does `log`.
 */
function startService() {
  signalingServer = new SignalingServer(store, [])
  signalingServer.listener = {
    onCallStart: ({ userId }) => log.push(`opened by ${userId}`),
    onCallEnd: ({ userId }) => log.push(`closed by ${userId}`),
    onCaption() {},
  }
}
afterEach(() => void vi.useRealTimers())

function summarize(message: FromSignalingServer): string {
  if (message.kind === 'joined') return `joined ${message.others.map(({ userId }) => userId)}`
  if (message.kind === 'guestJoined') return `guestJoined ${message.guest.userId}`
  if (message.kind === 'guestLeft') return `guestLeft ${message.userId}`
  return message.kind
}

/** Connects a user. `received` lists summaries of the messages that were sent to them. */
function joinCall(userId: number, { sessionId = `stay ${userId}`, token = '', receivedCount = 0 } = {}) {
  const participant = { channelId: 'c', userId }
  const received: string[] = []
  const connection = {
    send: (message: FromSignalingServer | Uint8Array) => {
      if (!(message instanceof Uint8Array)) received.push(summarize(message))
    },
    reject: ({ isFull } = { isFull: false }) => received.push(isFull ? 'full' : 'refused'),
  }
  // By default, the same user always joins with the same session id, so a second `joinCall`
  // resumes a session that still exists. An empty `token` is replaced by a valid new one.
  const hasJoined = signalingServer.join(
    connection,
    participant,
    token || signalingServer.issueToken(participant),
    sessionId,
    receivedCount,
  )
  return {
    received,
    hasJoined,
    closeConnection: (hasHungUp: boolean) => signalingServer.handleClose(connection, participant, hasHungUp),
    signal: (to: number) => signalingServer.forwardSignal(connection, participant, to, { candidate: {} }),
  }
}

test('reports everybody who joins or leaves to the other users, and the start and end of the call to the listener', () => {
  signalingServer.addBot('c', 1)
  const ana = joinCall(1001)
  const ben = joinCall(1002)
  ana.closeConnection(true)
  ben.closeConnection(true)
  expect([ana.received, ben.received]).toEqual([
    ['joined 1', 'guestJoined 1002'],
    ['joined 1,1001', 'guestLeft 1001'],
  ])
  expect(log).toEqual(['opened by 1001', 'closed by 1002'])
  // Nobody removed the bot: the call ends with its last user, and that drops the bots too.
  expect(signalingServer.participantIds('c')).toEqual([])
})

test('resends missed messages to a user who reconnects within 5 seconds, and removes a user who doesn’t', () => {
  const [ana, ben] = [joinCall(1001), joinCall(1002)]
  ana.signal(1002)
  // Ben's connection is dead already, but the service hasn't noticed yet.
  joinCall(1003)
  ben.closeConnection(false)
  vi.advanceTimersByTime(4000)
  ana.signal(1002)
  // `joined` isn't counted, so Ben was sent three messages: a signal, `guestJoined 1003` and
  // another signal. He has received 1, so the last two are sent again. A resumed session gets an
  // empty `others`, hence nothing after `joined`.
  expect(joinCall(1002, { receivedCount: 1 }).received).toEqual(['joined ', 'guestJoined 1003', 'signal'])
  expect(ana.received).toEqual(['joined ', 'guestJoined 1002', 'guestJoined 1003'])

  ana.closeConnection(false)
  // Other users are connected, so Ana is removed at the first timeout, without the extra 25
  // seconds.
  vi.advanceTimersByTime(5000)
  expect(signalingServer.participantIds('c')).toEqual([1002, 1003])
})

test('keeps a call with the assistant open for 30 seconds when its only user loses the connection', () => {
  signalingServer.addBot('c', 1)
  const isInCall = () => signalingServer.isInCall({ channelId: 'c', userId: 1001 })
  const ana = joinCall(1001)
  expect(isInCall()).toBe(true)
  ana.closeConnection(false)
  // So that she gets notifications again for what is said in the call.
  expect(isInCall()).toBe(false)
  // Past the first 5 seconds, but Ana keeps her place because nobody else was connected then.
  vi.advanceTimersByTime(12_000)
  // Ben answers the call in the meantime.
  const ben = joinCall(1002)
  expect(joinCall(1001).received).toEqual(['joined ', 'guestJoined 1002'])
  expect([ben.received, log]).toEqual([['joined 1,1001'], ['opened by 1001']])
  ben.closeConnection(true)
  joinCall(1001).closeConnection(false)
  // 5 seconds, then the 25 that are added when nobody is connected. The second timer is started by
  // the first and still runs within this advance.
  vi.advanceTimersByTime(30_000)
  expect(log).toEqual(['opened by 1001', 'closed by 1001'])
})

test('disconnects an expelled user and revokes their token', () => {
  const participant = { channelId: 'c', userId: 1001 }
  const token = signalingServer.issueToken(participant)
  const [ana, ben] = [joinCall(1001), joinCall(1002)]
  signalingServer.expel(participant)
  expect([ana.received.at(-1), ben.received.at(-1)]).toEqual(['refused', 'guestLeft 1001'])
  expect(joinCall(1001, { token }).hasJoined).toBe(false)
})

test('disconnects a user with more than 1000 unacked messages, and lets them join again', () => {
  const [ana, ben] = [joinCall(1001), joinCall(1002)]
  // Nothing is acknowledged here, so the 1001st signal takes Ben past the limit of 1000.
  for (let i = 0; i < 1001; i++) ana.signal(1002)
  expect([ben.received.at(-1), ana.received.at(-1)]).toEqual(['refused', 'guestLeft 1002'])
  // Ben's session was deleted, so the same session id starts a new one and none of the signals are
  // resent.
  expect(joinCall(1002).received).toEqual(['joined 1001'])
})

test('removes the assistant after a minute without users, but not while a user is there', () => {
  signalingServer.addBot('c', 1)
  vi.advanceTimersByTime(59_000)
  expect(signalingServer.participantIds('c')).toEqual([1])
  vi.advanceTimersByTime(1000)
  expect(signalingServer.participantIds('c')).toEqual([])
  signalingServer.addBot('c', 1)
  joinCall(1001)
  // The bot's timer fires after the first minute, finds an active call and leaves the bot there.
  vi.advanceTimersByTime(120_000)
  expect(signalingServer.participantIds('c')).toEqual([1, 1001])
})

test('rejects users with a stolen token, beyond the maximum or on a previous device', () => {
  expect(
    joinCall(1001, { token: signalingServer.issueToken({ channelId: 'c', userId: 1002 }) }).hasJoined,
  ).toBe(false)
  const [first] = Array.from({ length: maxCallMembers }, (_, index) => joinCall(1001 + index))
  expect(joinCall(2000)).toMatchObject({ hasJoined: false, received: ['full'] })
  // The maximum is only checked for users without a session, so 1001 can replace their own session
  // in a full call.
  expect(joinCall(1001, { sessionId: 'on another device' }).hasJoined).toBe(true)
  expect(first!.received.at(-1)).toBe('refused')
})

test('continues a call with the assistant after a restart, and ends it if nobody reconnects', () => {
  joinCall(1001)
  signalingServer.addBot('c', 1)
  startService()
  // There is no session to resume after the restart, so this is a new join that lists the restored
  // bot.
  expect(joinCall(1001).received).toEqual(['joined 1'])
  vi.advanceTimersByTime(20_000)
  expect(log).toEqual(['opened by 1001'])
  startService()
  vi.advanceTimersByTime(20_000)
  // Nobody has joined this server, so the id comes from `latest` in the stored call.
  expect(log).toEqual(['opened by 1001', 'closed by 1001'])
  expect(signalingServer.participantIds('c')).toEqual([])
})
