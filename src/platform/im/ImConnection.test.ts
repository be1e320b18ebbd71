import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ImConnection } from './ImConnection'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/** What happens in which second: "open", what is asked, what is heard ("tell", "answer 1 2"). */
type Line = Record<number, string>

test.each<[string, Line, string]>([
  ['an answer that takes its time', { 0: 'open', 1: 'changes', 15: 'answer 1' }, ''],
  [
    'a sign of life, wanted while a long answer is coming in',
    { 0: 'open', 1: 'changes', 2: 'ping', 15: 'answer 1 2' },
    '',
  ],
  [
    'a long answer behind another one',
    { 0: 'open', 1: 'changes', 2: 'history', 12: 'answer 1', 23: 'answer 2' },
    '',
  ],
  ['an answer to 5,000 letters of three bytes', { 0: 'open', 1: '文'.repeat(5000), 15: 'answer 1' }, ''],
  ['news in place of an answer', { 0: 'open', 1: 'mark', 9: 'tell', 17: 'answer 1' }, ''],
  ['no sign of life, whatever is asked after it', { 0: 'open', 1: 'ping', 2: 'send' }, 'lost after 5 s'],
  ['nothing at all', { 0: 'login', 5: 'send' }, 'too little time for opening after 10 s'],
  [
    'signs of life as slow as its opening',
    { 0: 'login', 9: 'open answer 1', 10: 'ping', 17: 'answer 2' },
    '',
  ],
  ['an answer, and then silence', { 0: 'open', 1: 'login', 2: 'answer 1', 3: 'send' }, 'lost after 13 s'],
  [
    'too little',
    { 0: 'open', 1: 'login', 2: 'answer 1', 3: 'changes' },
    'too little time for answers after 18 s',
  ],
])('what becomes of a connection that brings %s', async (_, line, end) => {
  const socket = { send: vi.fn(), close: vi.fn() } as unknown as WebSocket
  let outcome = ''
  let second = 0
  const onClose = (late?: string) => {
    outcome = `${late ? `too little time for ${late}` : 'lost'} after ${second} s`
  }
  const connection = new ImConnection(
    socket,
    { opening: 10_000, answers: 15_000 },
    () => {},
    onClose,
    () => {},
  )
  const hear = (said: object) => socket.onmessage?.({ data: JSON.stringify(said) } as MessageEvent)
  for (; second < 24; second++) {
    await vi.advanceTimersByTimeAsync(second === 0 ? 0 : 1000)
    for (const act of line[second]?.split(' ') ?? []) {
      if (act === 'answer') continue
      if (act === 'open') socket.onopen?.({} as Event)
      else if (Number(act)) hear({ answerTo: Number(act), answer: {} })
      else if (act === 'tell') hear({ tell: 'tokenWillExpire' })
      else connection.ask(act as 'ping', {}).catch(() => {})
    }
  }
  expect(outcome).toBe(end)
})
