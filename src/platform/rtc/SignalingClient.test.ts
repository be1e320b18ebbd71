// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  type FromSignalingServer,
  rejectedCloseCode,
  type ToSignalingServer,
  type WebRtcSignal,
} from './protocol'
import { SignalingClient } from './SignalingClient'

class FakeSocket {
  static readonly OPEN = 1
  static readonly all: FakeSocket[] = []
  readyState = 1
  onopen = () => {}
  onmessage = (_: { data: string }) => {}
  onclose = (_: { code: number }) => {}
  readonly sent: ToSignalingServer[] = []
  constructor() {
    FakeSocket.all.push(this)
  }
  send(text: string) {
    this.sent.push(JSON.parse(text))
  }
  /**
   * Doesn't trigger `onclose`, so a test that needs the server to end the connection calls
   * `onclose` itself with a code.
   */
  close() {}
  receive(message: FromSignalingServer) {
    this.onmessage({ data: JSON.stringify(message) })
  }
  /** Accepts the client, of which the server has received `heard` signals so far. */
  accept(heard: number) {
    this.onopen()
    this.receive({ kind: 'joined', others: [], isBack: heard > 0, iceServers: [], heard })
  }
}

const events: string[] = []
let client: SignalingClient
beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', FakeSocket)
  FakeSocket.all.length = events.length = 0
  const join = { kind: 'join', token: 't', channelId: 'c', userId: 1, stay: 's' } as const
  // The constructor connects at once, so the fake timers and the fake socket have to be in place
  // before.
  client = new SignalingClient('ws://test', join, {
    onMessage: ({ kind }) => events.push(kind),
    onBytes() {},
    onConnectionLost: () => events.push('lost'),
    onEnd: (reason) => events.push(reason),
  })
})
afterEach(() => {
  client.close()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

const signal = (name: string): WebRtcSignal => ({ candidate: { candidate: name } })
const signals = (socket: FakeSocket) =>
  socket.sent.flatMap((message) =>
    message.kind === 'signal' && 'candidate' in message.signal ? message.signal.candidate.candidate : [],
  )

test('resends only the signals that did not arrive before the connection was lost', () => {
  const [first] = FakeSocket.all
  first!.accept(0)
  // This is the one message behind `heard: 1` below, because `joined` and `pong` don't raise the
  // count.
  first!.receive({ kind: 'guestLeft', userId: 2 })
  for (const name of ['received', 'lost']) client.sendSignal(3, signal(name))
  // Without a response to the heartbeat, the connection counts as lost.
  vi.advanceTimersByTime(8000)
  // The check after 4 s still finds a recent message, sends a ping and clears the flag. The check
  // after 8 s finds nothing received since then and disconnects.
  expect(events.at(-1)).toBe('lost')
  client.sendSignal(3, signal('sent offline'))
  vi.advanceTimersByTime(700)
  const second = FakeSocket.all[1]!
  // The server has one signal, so `ack(1)` drops 'received' from the three stored ones, and the
  // other two go out again in their order.
  second.accept(1)
  expect(second.sent[0]).toMatchObject({ kind: 'join', stay: 's', heard: 1 })
  expect(signals(second)).toEqual(['lost', 'sent offline'])
})

test('reconnects after losing the connection, but not after being rejected', () => {
  FakeSocket.all[0]!.accept(0)
  // Code 1006 has no entry in `disconnectReasons`, so it counts as unreachable and a new socket
  // follows after 700 ms.
  FakeSocket.all[0]!.onclose({ code: 1006 })
  vi.advanceTimersByTime(700)
  FakeSocket.all[1]!.onclose({ code: rejectedCloseCode })
  // Twice the 30 s limit for reconnecting, so that any retry would show up as a third socket.
  vi.advanceTimersByTime(60_000)
  expect([events, FakeSocket.all.length]).toEqual([['joined', 'lost', 'sentAway'], 2])
})
