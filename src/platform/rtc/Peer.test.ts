// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { Peer } from './Peer'

test('detects speech by new loud packets, whatever clock their timestamps use', () => {
  let source = { timestamp: 7000, audioLevel: 0.3 }
  vi.stubGlobal(
    'RTCPeerConnection',
    class {
      getReceivers = () => [{ getSynchronizationSources: () => [source] }]
    },
  )
  const peer = new Peer([], () => {}, undefined)
  // Both calls see the packet with timestamp 7000, so the second returns false although 0.3 is
  // above the threshold of 0.04.
  expect([peer.isSpeaking(), peer.isSpeaking()]).toEqual([true, false])
  source = { timestamp: 7020, audioLevel: 0.3 }
  expect(peer.isSpeaking()).toBe(true)
  // A new timestamp alone isn't enough: 0.01 is below the threshold.
  source = { timestamp: 7040, audioLevel: 0.01 }
  expect(peer.isSpeaking()).toBe(false)
})
