// @vitest-environment jsdom
import { act, cleanup, fireEvent, render } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { AudioCacheManager } from '../platform/media/AudioCacheManager'
import type { AudioPlayerManager, PlayerStatus } from '../platform/media/AudioPlayerManager'
import { KeyValueStore } from '../platform/storage/KeyValueStore'
import { VoicePlayerManagerMulti } from './VoicePlayerManagerMulti'
import { VoiceWidget } from './VoiceWidget'

const playedUrls: string[] = []
/**
 * Stays at 'loading' until the test emits another status. It has no `pause` or `resume`, so a tap
 * that gets that far would throw.
 */
const fakePlayer = {
  onStatusChanged: (_: PlayerStatus) => {},
  async play(url: string) {
    playedUrls.push(url)
    fakePlayer.onStatusChanged('loading')
  },
}

beforeEach(() => {
  // Emptied in place, because `fakePlayer` keeps pushing to this same array.
  playedUrls.length = 0
  vi.spyOn(AudioCacheManager, 'download').mockResolvedValue()
  // The widgets get their player from the locator, so the one with the fake has to be there before
  // they render.
  locator.put(
    VoicePlayerManagerMulti,
    () => new VoicePlayerManagerMulti(fakePlayer as unknown as AudioPlayerManager),
  )
  locator.put(StorageService, () => new StorageService(new KeyValueStore()))
})
afterEach(() => {
  cleanup()
  locator.delete(VoicePlayerManagerMulti)
  locator.delete(StorageService)
})

test('a voice only starts once, and all of its buttons show whether it is playing', async () => {
  const voice = { uri: 'a', duration: 12.7 }
  const { getAllByRole } = render(
    <>
      <VoiceWidget voice={voice} />
      <VoiceWidget voice={voice} />
      <VoiceWidget voice={{}} />
    </>,
  )
  const buttons = getAllByRole('button')
  expect(buttons.map((button) => button.textContent)).toEqual(["12''", "12''", "0''"])
  // The first click has no voice to play. The second starts 'a', and the third is ignored because
  // 'a' is still loading, although it comes from another widget.
  for (const button of [buttons[2]!, buttons[0]!, buttons[1]!]) fireEvent.click(button)
  expect(playedUrls).toEqual(['a'])

  // `act` applies the re-render that the status change causes before the buttons are checked.
  act(() => fakePlayer.onStatusChanged('playing'))
  expect(buttons.map((button) => button.getAttribute('aria-pressed'))).toEqual(['true', 'true', 'false'])
  act(() => fakePlayer.onStatusChanged('stopped'))
  expect(buttons[0]!.getAttribute('aria-pressed')).toBe('false')
})
