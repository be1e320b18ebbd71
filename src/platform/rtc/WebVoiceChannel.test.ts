// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { FromSignalingServer } from './protocol'
import type { VoiceEvents } from './VoiceChannel'
import { WebVoiceChannel } from './WebVoiceChannel'

/** Responds to each heartbeat. */
class FakeSocket {
  static readonly OPEN = 1
  static latest: FakeSocket
  readyState = 1
  onmessage = (_: { data: string }) => {}
  constructor() {
    FakeSocket.latest = this
  }
  send() {
    // The reply waits for the fake clock, so it arrives only while a test advances the timers, and
    // not from within `send()`.
    setTimeout(() => this.receive({ kind: 'pong', heard: 0 }), 10)
  }
  close() {}
  receive(message: FromSignalingServer) {
    this.onmessage({ data: JSON.stringify(message) })
  }
}

class FakePeerConnection {
  static readonly all: FakePeerConnection[] = []
  connectionState = 'new'
  onconnectionstatechange = () => {}
  constructor() {
    FakePeerConnection.all.push(this)
  }
  addTransceiver = () => ({ sender: { replaceTrack() {} } })
  getReceivers = () => []
  restartIce() {}
  close() {}
  changeState(state: string) {
    // Has to be set before the handler runs, because `Peer` reads the state from the connection
    // and not from an event.
    this.connectionState = state
    this.onconnectionstatechange()
  }
}

let channel: WebVoiceChannel
let connectionChanges: boolean[]
beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.stubGlobal('RTCPeerConnection', FakePeerConnection)
  vi.stubGlobal('navigator', { mediaDevices: { addEventListener() {}, enumerateDevices: async () => [] } })
  connectionChanges = []
  const events: Partial<VoiceEvents> = {
    memberJoined() {},
    memberLeft() {},
    microphoneChanged() {},
    connectionChanged: (isConnected) => connectionChanges.push(isConnected),
  }
  channel = new WebVoiceChannel(
    'ws://test',
    { token: 't', channelId: 'c', userId: 1001 },
    events as VoiceEvents,
  )
  // Nothing awaits this promise, so without the `catch` a rejection would surface as unhandled and
  // fail the run.
  void channel.join().catch(() => {})
})
afterEach(() => {
  channel.leave()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('reports a lost connection after 10 seconds without any other member, but not if the user is alone', () => {
  const others = [{ userId: 1, isService: true }]
  const join = () =>
    FakeSocket.latest.receive({ kind: 'joined', others, isBack: false, iceServers: [], heard: 0 })
  join()
  // The only other entry is a service, so even a minute without any peer connection reports
  // nothing.
  vi.advanceTimersByTime(60_000)
  expect(connectionChanges).toEqual([])

  for (const userId of [1002, 1003]) others.push({ userId, isService: false })
  join()
  const [ben, chloe] = FakePeerConnection.all
  vi.advanceTimersByTime(9000)
  // Ben connects after 9 s, just before the limit of 10 s. Chloe stays unconnected for the next
  // minute, but one reachable member is enough.
  ben!.changeState('connected')
  vi.advanceTimersByTime(60_000)
  expect(connectionChanges).toEqual([])
  // Each state lasts 4 s, which makes 12 s in total. `Peer` keeps the time of the first loss
  // through 'failed' and 'connecting', so the limit of 10 s passes during the third state. If each
  // change restarted the clock, nothing would be reported.
  for (const state of ['disconnected', 'failed', 'connecting']) {
    ben!.changeState(state)
    vi.advanceTimersByTime(4000)
  }
  expect(connectionChanges).toEqual([false])
  chloe!.changeState('connected')
  vi.advanceTimersByTime(1000)
  expect(connectionChanges).toEqual([false, true])
})
