// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { Peer } from './Peer'

test('somebody speaks while anything loud comes, on whatever clock the browser tells of it', () => {
  let source = { timestamp: 7000, audioLevel: 0.3 }
  vi.stubGlobal(
    'RTCPeerConnection',
    class {
      getReceivers = () => [{ getSynchronizationSources: () => [source] }]
    },
  )
  const peer = new Peer([], () => {}, undefined)
  expect([peer.isSpeaking(), peer.isSpeaking()]).toEqual([true, false])
  source = { timestamp: 7020, audioLevel: 0.3 }
  expect(peer.isSpeaking()).toBe(true)
  source = { timestamp: 7040, audioLevel: 0.01 }
  expect(peer.isSpeaking()).toBe(false)
})
