/*
 * Runs a whole session over a simulated slow network and records when it opens sockets. Fake
 * stores supply just enough data for login and sync, and the fake socket answers each request
 * after one round trip. Once the network is dead, callbacks stop, so only the session's own
 * timeouts can lead to new attempts.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { ImSession } from './ImSession'
import type { ImStore } from './ImStore'
import type { LoginStore } from './LoginStore'

test('stays connected if each response takes five seconds, and soon notices a dead connection', async () => {
  vi.useFakeTimers({ now: 0 })
  onTestFinished(() => void vi.useRealTimers())
  const attemptTimes: number[] = []
  let isConnected = false
  let isDead = false
  /** Everything takes five seconds per round trip. Opening a connection takes three of them. */
  const runAfterRoundTrips = (roundTrips: number, callback: () => void) =>
    setTimeout(() => isDead || callback(), roundTrips * 5000)
  const openSocket = () => {
    // Rounding down hides the random retry delay, which is at most 300 ms here.
    attemptTimes.push(Math.floor(Date.now() / 1000))
    const socket = {
      onopen: () => {},
      onmessage: (_: object) => {},
      send(text: string) {
        // Fits each kind of request: `storeId` matches the stored one, so no conversations are
        // loaded, and `isComplete` ends the sync after one page.
        const answer = { storeId: 's', changes: [], isComplete: true, time: 0 }
        const data = JSON.stringify({ answerTo: JSON.parse(text).number, answer })
        runAfterRoundTrips(1, () => socket.onmessage({ data }))
      },
      close() {
        socket.onopen = socket.onmessage = () => {}
      },
    }
    // Looks up `onopen` only when the timer fires, because the connection sets its handler after
    // this function has returned.
    runAfterRoundTrips(3, () => socket.onopen())
    return socket as unknown as WebSocket
  }
  const resolveToEmptyList = async () => []
  const store = {
    lastSyncedRevision: async () => 0,
    getValue: async () => 's',
    applyMarks: resolveToEmptyList,
    applyChanges: resolveToEmptyList,
    outbox: resolveToEmptyList,
  }
  const session = new ImSession(
    { ...store, userId: 'a', unsyncedConversations: resolveToEmptyList } as unknown as ImStore,
    { load: async () => ({ userId: 'a' }), deviceId: async () => 'd' } as unknown as LoginStore,
    {
      openSocket,
      deviceName: async () => 'Test phone',
      onState: (state) => {
        isConnected = state.isConnected
      },
      onEvent: () => {},
      onChanges: () => {},
    },
  )
  /** Lets time pass, while the user sends something every seven seconds. */
  const advanceTime = async (seconds: number) => {
    for (let left = seconds; left > 0; left -= 7) {
      session.pingOrReconnect()
      await vi.advanceTimersByTimeAsync(7000)
    }
  }

  await advanceTime(140)
  // The first attempt times out after 10 s, and the second one gets more time.
  expect([isConnected, attemptTimes]).toEqual([true, [0, 10]])
  // Also swallows the answer to the heartbeat ping sent shortly after 135 s. The last answer
  // arrives at 138 s, so the connection is given up 10 s later, at 148 s.
  isDead = true
  await advanceTime(35)
  expect([isConnected, attemptTimes.slice(2)]).toEqual([false, [148, 158]])
})
