// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { AudioPlayerManager } from '../../platform/media/AudioPlayerManager'
import { gameBackgroundVideo } from '../../platform/media/VideoPlayerManager'
import { gameAudioMixer } from '../GameAudioMixer'
import { GameSceneMedia } from './GameSceneMedia'

/**
 * Shared by both tests and not emptied in between. The exact lists in the first test rely on it
 * running first.
 */
const playedSounds: string[] = []
const hidden = { isHidden: true, isUserTalking: false }
const visible = { isHidden: false, isUserTalking: false }

beforeEach(() => {
  signInTestUser('ana')
  vi.spyOn(gameBackgroundVideo, 'changeVideoSource').mockResolvedValue()
  vi.spyOn(AudioPlayerManager.prototype, 'play').mockImplementation(
    async (url) => void playedSounds.push(url),
  )
  vi.spyOn(AudioPlayerManager.prototype, 'dispose').mockImplementation(
    () => void playedSounds.push('silence'),
  )
})

test('plays only the upper one of two open games, and then the lower one until it is closed', () => {
  const [lower, upper] = [new GameSceneMedia(), new GameSceneMedia()]
  lower.open()
  lower.playMusic('sea')
  lower.setInterruptions(hidden)
  upper.open()
  upper.playMusic('storm')
  // The lower scene isn't active now, so `playMusic` just keeps 'harbour' in `musicUrl`. The
  // missing background becomes '', which equals the initial `requestedUrl`, so `showBackground`
  // returns early.
  lower.startChapter({ bgm: 'harbour' })
  expect(playedSounds).toEqual(['sea', 'storm'])

  // Being visible but inactive leads to `reactivate`, which plays the stored 'harbour'. The upper
  // scene is deactivated afterwards, and the exact list below proves that this adds no 'silence'.
  lower.setInterruptions(visible)
  gameAudioMixer.deactivateScene(upper)
  expect(playedSounds).toEqual(['sea', 'storm', 'harbour'])
  gameAudioMixer.deactivateScene(lower)
  expect(playedSounds.at(-1)).toBe('silence')
})

test('a chapter whose background and music are “null” keeps the opening video', () => {
  const scene = new GameSceneMedia('still.webp')
  scene.open()
  // Needs no `await`, because `hasVideo` is set before `showBackground` first waits for anything.
  void scene.showBackground('opening.mp4')
  scene.startChapter({ background: 'null', bgm: 'null' })
  expect([scene.hasVideo, playedSounds.includes('null')]).toEqual([true, false])
  gameAudioMixer.deactivateScene(scene)
})
