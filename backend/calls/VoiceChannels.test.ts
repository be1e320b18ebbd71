/*
 * Checks `VoiceChannels` through what its users and its listener are told. Fake timers let the
 * tests step through timeouts, and each test has its own store, channels and `log`. `joinCall`
 * stands for one device: it joins channel `c`, collects summaries in `told`, and returns functions
 * that use the same `line` and `place`. Most expectations are exact lists, so an extra or
 * misplaced message fails them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type FromSignalingServer, maxCallMembers } from '../../src/platform/rtc/protocol'
import { Store } from '../Store'
import { VoiceChannels } from './VoiceChannels'

let channels: VoiceChannels
let log: string[]
let store: Store
beforeEach(() => {
  vi.useFakeTimers()
  store = new Store()
  log = []
  start()
})
/**
 * Tests call this again to simulate a restart. `store` and `log` stay the same, so what the new
 * instance knows of a running call has to come from the store.
 */
function start() {
  channels = new VoiceChannels(store, [])
  channels.listener = {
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

/** Somebody's connection; what it is told is in `told`, in short. */
function joinCall(userId: number, { stay = `stay ${userId}`, token = '', heard = 0 } = {}) {
  const place = { channelId: 'c', userId }
  const told: string[] = []
  const line = {
    send: (message: FromSignalingServer | Uint8Array) => {
      // Binary messages are left out, so `told` holds only the ones that have a `kind`.
      if (!(message instanceof Uint8Array)) told.push(summarize(message))
    },
    reject: (isFull = false) => told.push(isFull ? 'full' : 'refused'),
  }
  // `stay` depends only on the user unless a test sets it, so joining again looks like the same
  // client coming back. `heard` is how many messages that client claims to have received.
  const isIn = channels.join(line, place, token || channels.issueToken(place), stay, heard)
  return {
    told,
    isIn,
    hangUp: (hasSaidGoodbye: boolean) => channels.hangUp(line, place, hasSaidGoodbye),
    signal: (to: number) => channels.forwardSignal(line, place, to, { candidate: {} }),
  }
}

test('whoever comes is told who is there, and the others of them; the first opens and the last closes', () => {
  channels.addService('c', 1)
  const ana = joinCall(1001)
  const ben = joinCall(1002)
  ana.hangUp(true)
  ben.hangUp(true)
  // The service is listed before the users, and nobody is told of their own arrival.
  expect([ana.told, ben.told]).toEqual([
    ['joined 1', 'guestJoined 1002'],
    ['joined 1,1001', 'guestLeft 1001'],
  ])
  expect(log).toEqual(['opened by 1001', 'closed by 1002'])
  expect(channels.userIds('c')).toEqual([])
})

test('who has lost the connection has some seconds to come back, and misses nothing', () => {
  const [ana, ben] = [joinCall(1001), joinCall(1002)]
  ana.signal(1002)
  // Ben's connection is dead by now, and nobody knows.
  joinCall(1003)
  ben.hangUp(false)
  vi.advanceTimersByTime(4000)
  ana.signal(1002)
  // After `joined`, which doesn't count, Ben was due a signal, `guestJoined 1003` and a second
  // signal. With `heard` at 1, the first signal is taken as received and the other two follow.
  expect(joinCall(1002, { heard: 1 }).told).toEqual(['joined ', 'guestJoined 1003', 'signal'])
  // Ana gets no `guestLeft 1002`, because Ben was back after 4 seconds.
  expect(ana.told).toEqual(['joined ', 'guestJoined 1002', 'guestJoined 1003'])

  ana.hangUp(false)
  vi.advanceTimersByTime(5000)
  // Ana's 5 seconds are over while others are connected. Ben keeps his position before 1003, since
  // coming back didn't make him a new arrival.
  expect(channels.userIds('c')).toEqual([1002, 1003])
})

test('a call that was left by a lost connection alone waits for it, with the assistant', () => {
  channels.addService('c', 1)
  const isTakingPart = () => channels.isInCall({ channelId: 'c', userId: 1001 })
  const ana = joinCall(1001)
  expect(isTakingPart()).toBe(true)
  ana.hangUp(false)
  // Her phone is told of what friends write instead of answering.
  expect(isTakingPart()).toBe(false)
  // Longer than the 5 seconds that were enough to remove Ana in the previous test, where others
  // were still connected.
  vi.advanceTimersByTime(12_000)
  // Just now somebody answers.
  const ben = joinCall(1002)
  expect(joinCall(1001).told).toEqual(['joined ', 'guestJoined 1002'])
  // Ben finds 1001 listed although her connection is lost, and her return neither announces her
  // again nor opens a second call.
  expect([ben.told, log]).toEqual([['joined 1,1001'], ['opened by 1001']])
  ben.hangUp(true)
  joinCall(1001).hangUp(false)
  vi.advanceTimersByTime(30_000)
  expect(log).toEqual(['opened by 1001', 'closed by 1001'])
})

test('who may not be there any longer is sent away, and an earlier token is void', () => {
  const place = { channelId: 'c', userId: 1001 }
  // Issued before the expulsion and not used until the end, to show that tokens are revoked even
  // if nobody joined with them.
  const token = channels.issueToken(place)
  const [ana, ben] = [joinCall(1001), joinCall(1002)]
  channels.expel(place)
  expect([ana.told.at(-1), ben.told.at(-1)]).toEqual(['refused', 'guestLeft 1001'])
  expect(joinCall(1001, { token }).isIn).toBe(false)
})

test('who leaves too much unconfirmed loses their place, and may come again', () => {
  const [ana, ben] = [joinCall(1001), joinCall(1002)]
  // Ben never confirms anything, so all 1001 signals stay outstanding.
  for (let i = 0; i < 1001; i++) ana.signal(1002)
  expect([ben.told.at(-1), ana.told.at(-1)]).toEqual(['refused', 'guestLeft 1002'])
  // He starts afresh: the full list of others, and none of the old signals.
  expect(joinCall(1002).told).toEqual(['joined 1001'])
})

test('the assistant waits a minute for somebody to enter, and stays while they are there', () => {
  channels.addService('c', 1)
  vi.advanceTimersByTime(59_000)
  expect(channels.userIds('c')).toEqual([1])
  vi.advanceTimersByTime(1000)
  expect(channels.userIds('c')).toEqual([])
  channels.addService('c', 1)
  joinCall(1001)
  // Twice the minute after which the unused assistant was removed above.
  vi.advanceTimersByTime(120_000)
  expect(channels.userIds('c')).toEqual([1, 1001])
})

test('nobody comes in with the token of another, where no room is left, or twice', () => {
  expect(joinCall(1001, { token: channels.issueToken({ channelId: 'c', userId: 1002 }) }).isIn).toBe(false)
  const [first] = Array.from({ length: maxCallMembers }, (_, index) => joinCall(1001 + index))
  expect(joinCall(2000)).toMatchObject({ isIn: false, told: ['full'] })
  // The call is full, but 1001 already has a place in it, so the new device takes that over and
  // the old one is refused.
  expect(joinCall(1001, { stay: 'on another device' }).isIn).toBe(true)
  expect(first!.told.at(-1)).toBe('refused')
})

test('a call goes on after a restart, with the assistant, unless nobody comes back', () => {
  joinCall(1001)
  channels.addService('c', 1)
  start()
  // The list names the assistant, whereas a user who resumes a stay gets an empty one.
  expect(joinCall(1001).told).toEqual(['joined 1'])
  vi.advanceTimersByTime(20_000)
  expect(log).toEqual(['opened by 1001'])
  start()
  vi.advanceTimersByTime(20_000)
  // Nobody joined after the second restart, so the call is closed in the name of 1001, its last
  // known user.
  expect(log).toEqual(['opened by 1001', 'closed by 1001'])
  expect(channels.userIds('c')).toEqual([])
})
