import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ImConnection } from './ImConnection'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** What is asked, and what is heard ("tell", "answer 1 2"), by the second in which it happens. */
type Line = Record<number, string>

test.each<[string, Line, string]>([
  ['an answer that takes its time', { 0: 'changes', 9: 'answer 1' }, ''],
  [
    'a sign of life, wanted while a long answer is coming in',
    { 0: 'changes', 1: 'ping', 9: 'answer 1 2' },
    '',
  ],
  ['a long answer behind another one', { 0: 'changes', 1: 'history', 9: 'answer 1', 18: 'answer 2' }, ''],
  ['news in place of an answer', { 0: 'changes', 8: 'tell', 16: 'answer 1' }, ''],
  ['no sign of life, whatever is asked after it', { 0: 'ping', 2: 'send' }, 'lost after 4 s'],
  ['nothing at all', { 0: 'login', 5: 'send' }, 'lost after 10 s'],
  ['an answer, and then silence', { 0: 'login', 1: 'answer 1', 2: 'changes' }, 'too slow after 12 s'],
])('what becomes of a connection that brings %s', async (_, line, end) => {
  const socket = { send: vi.fn(), close: vi.fn() } as unknown as WebSocket
  let outcome = ''
  let second = 0
  const onClose = (isSlow: boolean) => {
    outcome = `${isSlow ? 'too slow' : 'lost'} after ${second} s`
  }
  const connection = new ImConnection(
    socket,
    10_000,
    () => {},
    onClose,
    () => {},
  )
  const hear = (said: object) => socket.onmessage?.({ data: JSON.stringify(said) } as MessageEvent)
  for (; second < 20; second++) {
    await vi.advanceTimersByTimeAsync(second === 0 ? 0 : 1000)
    const [act, ...numbers] = line[second]?.split(' ') ?? []
    for (const number of numbers) hear({ answerTo: Number(number), answer: {} })
    if (act === 'answer') continue
    if (act === 'tell') hear({ tell: 'tokenWillExpire' })
    else if (act) connection.ask(act as 'ping', {}).catch(() => {})
  }
  expect(outcome).toBe(end)
})
