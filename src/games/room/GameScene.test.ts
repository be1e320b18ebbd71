// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { signInTestUser } from '../../core/testing/signInTestUser'
import { AudioPlayerManager } from '../../platform/media/AudioPlayerManager'
import { videoPlayerManager } from '../../platform/media/VideoPlayerManager'
import { gameSound } from '../GameSound'
import { GameScene } from './GameScene'

/**
 * Nothing empties this log between the tests, so the exact comparisons in the first test hold only
 * while no earlier test has added entries.
 */
const heard: string[] = []
const covered = { isCovered: true, isTalking: false }
const inSight = { isCovered: false, isTalking: false }

beforeEach(() => {
  signInTestUser('ana')
  vi.spyOn(videoPlayerManager, 'changeVideoSource').mockResolvedValue()
  // `void` drops the number that `push` returns, and the promise resolves without any real audio,
  // so code that awaits the player simply goes on.
  vi.spyOn(AudioPlayerManager.prototype, 'play').mockImplementation(async (url) => void heard.push(url))
  vi.spyOn(AudioPlayerManager.prototype, 'dispose').mockImplementation(() => void heard.push('silence'))
})

test('of two games above each other the upper one is heard, then the lower one, and in the end none', () => {
  const [lower, upper] = [new GameScene(), new GameScene()]
  lower.open()
  lower.playMusic('sea')
  lower.hush(covered)
  upper.open()
  upper.playMusic('storm')
  lower.turnTo({ bgm: 'harbour' })
  expect(heard).toEqual(['sea', 'storm'])

  lower.hush(inSight)
  gameSound.leave(upper)
  expect(heard).toEqual(['sea', 'storm', 'harbour'])
  gameSound.leave(lower)
  // Looks at the last entry alone, so it doesn't matter how often a player was disposed of on the
  // way.
  expect(heard.at(-1)).toBe('silence')
})

test('“null” is no scene: the opening film goes on', () => {
  const scene = new GameScene('still.webp')
  scene.open()
  void scene.show('opening.mp4')
  scene.turnTo({ background: 'null', bgm: 'null' })
  // The log still holds the entries of the test above, so 'null' must not have been played there
  // either.
  expect([scene.hasFilm, heard.includes('null')]).toEqual([true, false])
  gameSound.leave(scene)
})
