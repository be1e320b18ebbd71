// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { Microphone } from './Microphone'

class FakeTrack extends EventTarget {
  muted = false
  stop() {}
}

test('on iOS, reopens the microphone after a phone call once the app is visible, unless the user has left', async () => {
  const tracks: FakeTrack[] = []
  const getUserMedia = async () => {
    tracks.push(new FakeTrack())
    return { getAudioTracks: () => tracks.slice(-1) }
  }
  vi.stubGlobal('CSS', { supports: () => true })
  vi.stubGlobal('navigator', {
    mediaDevices: { addEventListener() {}, enumerateDevices: async () => [], getUserMedia },
  })
  const visibilityState = vi.spyOn(document, 'visibilityState', 'get')
  const countTracksWhen = async (state: DocumentVisibilityState) => {
    visibilityState.mockReturnValue(state)
    document.dispatchEvent(new Event('visibilitychange'))
    // A zero timeout runs only after the pending promise callbacks, so an `open()` that was
    // waiting has reached `getUserMedia` before the tracks are counted.
    await new Promise((resolve) => setTimeout(resolve))
    return tracks.length
  }
  const microphone = new Microphone(() => {})
  void microphone.open()
  expect(await countTracksWhen('visible')).toBe(1)

  await microphone.reopenIfMuted()
  expect(await countTracksWhen('visible')).toBe(1)
  tracks[0]!.muted = true
  await microphone.reopenIfMuted()
  expect(await countTracksWhen('visible')).toBe(2)

  const endTrack = () => tracks.at(-1)!.dispatchEvent(new Event('ended'))
  visibilityState.mockReturnValue('hidden')
  endTrack()
  // The elements are evaluated in order: while the app is hidden, `open()` waits and the count
  // stays at 2, then the visible app gets its third track.
  expect([await countTracksWhen('hidden'), await countTracksWhen('visible')]).toEqual([2, 3])
  visibilityState.mockReturnValue('hidden')
  endTrack()
  // The ended track has already started an `open()` that waits for visibility. It checks
  // `isClosed` after the wait, so it doesn't request a fourth track.
  microphone.close()
  expect(await countTracksWhen('visible')).toBe(3)
})
