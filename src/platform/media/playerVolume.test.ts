// @vitest-environment jsdom
import { expect, test, vi } from 'vitest'
import { AudioPlayerManager } from './AudioPlayerManager'
import { VideoPlayerController } from './VideoPlayerController'

test.each([
  ['a sound', () => new AudioPlayerManager()],
  ['a film', () => new VideoPlayerController()],
])('%s that should be softer is silent on an iPhone, and plays on aloud', async (_, make) => {
  let isMuted = false
  let isTapped = false
  // Whatever gets loud without having been allowed to is stopped there.
  let isAllowed = false
  vi.stubGlobal('CSS', { supports: () => true })
  vi.spyOn(HTMLMediaElement.prototype, 'muted', 'set').mockImplementation((muted) => {
    isMuted = muted
    if (!muted) isAllowed ||= isTapped
  })
  vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue()
  vi.spyOn(HTMLMediaElement.prototype, 'paused', 'get').mockReturnValue(false)
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async () => {
    if (!isMuted && !isAllowed) throw new DOMException('', 'NotAllowedError')
  })

  const player = make()
  player.setVolume(0.3)
  await player.play('data:,')
  isTapped = true
  document.dispatchEvent(new Event('touchend'))
  isTapped = false
  expect({ isMuted, isAllowed }).toEqual({ isMuted: true, isAllowed: true })
  player.setVolume(1)
  expect(isMuted).toBe(false)
  player.setVolume(0)
  expect(isMuted).toBe(true)
})
