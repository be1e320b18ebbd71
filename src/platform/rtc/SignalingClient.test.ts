// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { FromSignalingServer, Signal, ToSignalingServer } from './protocol'
import { SignalingClient } from './SignalingClient'

class Socket {
  static readonly OPEN = 1
  static readonly all: Socket[] = []
  readyState = 1
  onopen = () => {}
  onmessage = (_: { data: string }) => {}
  onclose = (_: { code: number }) => {}
  readonly sent: ToSignalingServer[] = []
  constructor() {
    Socket.all.push(this)
  }
  send(text: string) {
    this.sent.push(JSON.parse(text))
  }
  close() {}
  hear(message: FromSignalingServer) {
    this.onmessage({ data: JSON.stringify(message) })
  }
  /** The meeting point lets the client in; it has heard so many signals. */
  letIn(heard: number) {
    this.onopen()
    this.hear({ kind: 'joined', others: [], isBack: heard > 0, iceServers: [], heard })
  }
}

const told: string[] = []
let meetingPoint: SignalingClient
beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', Socket)
  Socket.all.length = told.length = 0
  const join = { kind: 'join', token: 't', channelId: 'c', userId: 1, stay: 's' } as const
  meetingPoint = new SignalingClient('ws://test', join, {
    onMessage: ({ kind }) => told.push(kind),
    onBytes() {},
    onConnectionLost: () => told.push('lost'),
    onEnd: (isRefused) => told.push(isRefused ? 'refused' : 'ended'),
  })
})
afterEach(() => {
  meetingPoint.close()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const signal = (name: string): Signal => ({ candidate: { candidate: name } })
const signals = (socket: Socket) =>
  socket.sent.flatMap((message) =>
    message.kind === 'signal' && 'candidate' in message.signal ? message.signal.candidate.candidate : [],
  )

test('what was said around a torn connection arrives once', () => {
  const [first] = Socket.all
  first!.letIn(0)
  first!.hear({ kind: 'guestLeft', userId: 2 })
  for (const name of ['heard', 'lost on the way']) meetingPoint.sendSignal(3, signal(name))
  // No sign of life: the connection is dead.
  vi.advanceTimersByTime(8000)
  expect(told.at(-1)).toBe('lost')
  meetingPoint.sendSignal(3, signal('said meanwhile'))
  vi.advanceTimersByTime(700)
  const second = Socket.all[1]!
  second.letIn(1)
  expect(second.sent[0]).toMatchObject({ kind: 'join', stay: 's', heard: 1 })
  expect(signals(second)).toEqual(['lost on the way', 'said meanwhile'])
})

test('it is looked for as long as there is hope, and not where it is refused', () => {
  Socket.all[0]!.letIn(0)
  Socket.all[0]!.onclose({ code: 1006 })
  vi.advanceTimersByTime(700)
  Socket.all[1]!.onclose({ code: 4403 })
  vi.advanceTimersByTime(60_000)
  expect([told, Socket.all.length]).toEqual([['joined', 'lost', 'refused'], 2])
})
