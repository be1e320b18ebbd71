import { expect, onTestFinished, test, vi } from 'vitest'
import { ImSession } from './ImSession'
import type { ImStore } from './ImStore'
import type { LoginStore } from './LoginStore'

test('connects and stays so where an answer takes five seconds, and notices soon that a line is dead', async () => {
  vi.useFakeTimers({ now: 0 })
  onTestFinished(() => void vi.useRealTimers())
  const tries: number[] = []
  let isConnected = false
  let isDead = false
  /** Whatever comes over this line; a connection takes three answers to open. */
  const arrive = (answers: number, act: () => void) => setTimeout(() => isDead || act(), answers * 5000)
  const openSocket = () => {
    tries.push(Math.floor(Date.now() / 1000))
    const socket = {
      onopen: () => {},
      onmessage: (_: object) => {},
      send(text: string) {
        const answer = { storeId: 's', changes: [], isComplete: true, time: 0 }
        const data = JSON.stringify({ answerTo: JSON.parse(text).number, answer })
        arrive(1, () => socket.onmessage({ data }))
      },
      close() {
        socket.onopen = socket.onmessage = () => {}
      },
    }
    arrive(3, () => socket.onopen())
    return socket as unknown as WebSocket
  }
  const none = async () => []
  const store = {
    seenRevision: async () => 0,
    get: async () => 's',
    applyMarks: none,
    applyChanges: none,
    outbox: none,
  }
  const session = new ImSession(
    { ...store, userId: 'a', unsyncedConversations: none } as unknown as ImStore,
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
  /** The user writes something every seven seconds. */
  const pass = async (seconds: number) => {
    for (let left = seconds; left > 0; left -= 7) {
      session.checkConnection()
      await vi.advanceTimersByTimeAsync(7000)
    }
  }

  await pass(140)
  expect([isConnected, tries]).toEqual([true, [0, 10]])
  isDead = true
  await pass(35)
  expect([isConnected, tries.slice(2)]).toEqual([false, [148, 158]])
})
