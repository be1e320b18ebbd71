// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { Microphone } from './Microphone'

class Track extends EventTarget {
  muted = false
  stop() {}
}

test('what a phone call took from an iPhone is opened once the app is back in sight, unless the user has left', async () => {
  const tracks: Track[] = []
  const getUserMedia = async () => {
    tracks.push(new Track())
    return { getAudioTracks: () => tracks.slice(-1) }
  }
  vi.stubGlobal('CSS', { supports: () => true })
  vi.stubGlobal('navigator', {
    mediaDevices: { addEventListener() {}, enumerateDevices: async () => [], getUserMedia },
  })
  const sight = vi.spyOn(document, 'visibilityState', 'get')
  const opened = async (state: DocumentVisibilityState) => {
    sight.mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
    await new Promise((resolve) => setTimeout(resolve))
    return tracks.length
  }
  const microphone = new Microphone(() => {})
  void microphone.open()
  expect(await opened('visible')).toBe(1)

  await microphone.reopenIfMuted()
  expect(await opened('visible')).toBe(1)
  tracks[0]!.muted = true
  await microphone.reopenIfMuted()
  expect(await opened('visible')).toBe(2)

  const lose = () => tracks.at(-1)!.dispatchEvent(new Event('ended'))
  sight.mockReturnValue('hidden')
  lose()
  expect([await opened('hidden'), await opened('visible')]).toEqual([2, 3])
  sight.mockReturnValue('hidden')
  lose()
  microphone.close()
  expect(await opened('visible')).toBe(3)
})
