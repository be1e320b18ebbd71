/*
 * Checks when a connection gives up waiting, by playing scripted timelines against a mock socket
 * with fake timers. Each step calls either a handler that the connection has set on the socket or
 * its `ask`, so the connection has to exist before the first step. The close callback records the
 * reason and the second, which are compared at the end.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ImConnection } from './ImConnection'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** Steps by second: "open", a request by name, a pushed event ("tell"), or responses ("answer 1 2"). */
type Timeline = Record<number, string>

// A ping at 1 s after a fast opening has 4 s, so it is lost at 5 s. The event pushed at 9 s moves
// the deadline of `mark` from 11 s to 19 s, so an answer at 17 s is in time.
test.each<[string, Timeline, string]>([
  ['a slow response to a long request', { 0: 'open', 1: 'changes', 15: 'answer 1' }, 'stays open'],
  [
    'a ping while a long response is arriving',
    { 0: 'open', 1: 'changes', 2: 'ping', 15: 'answer 1 2' },
    'stays open',
  ],
  [
    'two long responses, one after the other',
    { 0: 'open', 1: 'changes', 2: 'history', 12: 'answer 1', 23: 'answer 2' },
    'stays open',
  ],
  [
    'a slow response to a request of 5,000 three-byte characters',
    { 0: 'open', 1: '文'.repeat(5000), 15: 'answer 1' },
    'stays open',
  ],
  [
    'a pushed event before a slow response',
    { 0: 'open', 1: 'mark', 9: 'tell', 17: 'answer 1' },
    'stays open',
  ],
  ['no response to a ping, despite a later request', { 0: 'open', 1: 'ping', 2: 'send' }, 'lost after 5 s'],
  ['a connection that never opens', { 0: 'login', 5: 'send' }, 'timeout: opening after 10 s'],
  [
    'a ping as slow as the opening',
    { 0: 'login', 9: 'open answer 1', 10: 'ping', 17: 'answer 2' },
    'stays open',
  ],
  ['no response to a short request', { 0: 'open', 1: 'login', 2: 'answer 1', 3: 'send' }, 'lost after 13 s'],
  [
    'no response to a long request',
    { 0: 'open', 1: 'login', 2: 'answer 1', 3: 'changes' },
    'timeout: answers after 18 s',
  ],
])('%s → $2', async (_, timeline, expected) => {
  const socket = { send: vi.fn(), close: vi.fn() } as unknown as WebSocket
  let outcome = 'stays open'
  let second = 0
  const onClose = (exceededTimeout?: string) => {
    outcome = `${exceededTimeout ? `timeout: ${exceededTimeout}` : 'lost'} after ${second} s`
  }
  const connection = new ImConnection(
    socket,
    { opening: 10_000, answers: 15_000 },
    () => {},
    onClose,
    () => {},
  )
  const receive = (data: object) => socket.onmessage?.({ data: JSON.stringify(data) } as MessageEvent)
  // Ends at 23 s, before the heartbeat at 25 s would add a ping that no timeline answers.
  for (; second < 24; second++) {
    await vi.advanceTimersByTimeAsync(second === 0 ? 0 : 1000)
    for (const step of timeline[second]?.split(' ') ?? []) {
      // Only a separator for readers: the numbers after it trigger the responses.
      if (step === 'answer') continue
      if (step === 'open') socket.onopen?.({} as Event)
      else if (Number(step)) receive({ answerTo: Number(step), answer: {} })
      else if (step === 'tell') receive({ tell: 'tokenWillExpire' })
      else connection.ask(step as 'ping', {}).catch(() => {})
    }
  }
  expect(outcome).toBe(expected)
})
