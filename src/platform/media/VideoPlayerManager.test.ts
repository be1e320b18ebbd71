import { expect, test } from 'vitest'
import { type VideoPlayerController, VideoStalledError } from './VideoPlayerController'
import { VideoPlayerManager } from './VideoPlayerManager'

/** Players that write down what they are told; a film called "damaged" can't be played. */
function start() {
  const log: string[] = []
  const create = () => {
    const player = {
      isInitialized: false,
      setSource: async (url: string) => {
        log.push(`open ${url}`)
        if (url === 'damaged') throw new Error(url)
        if (url === 'stalled') throw new VideoStalledError(url)
        player.isInitialized = true
      },
      play: async () => void log.push('play'),
      pause: () => {},
      setVolume: (volume: number) => log.push(`volume ${volume}`),
      dispose: () => log.push('dispose'),
    }
    return player as unknown as VideoPlayerController
  }
  return { log, manager: new VideoPlayerManager(create) }
}

test('one player shows film after film, and the same one again without opening it', async () => {
  const { log, manager } = start()
  manager.setVolume(1)
  await Promise.all([manager.changeVideoSource('a'), manager.changeVideoSource('ignored')])
  await manager.changeVideoSource('a')
  manager.scheduleDispose()
  await manager.changeVideoSource('b')
  manager.setVolume(2)

  expect(log).toEqual(['open a', 'play', 'play', 'open b', 'play', 'volume 1'])
  expect(manager.controllerVersion).toBe(1)
})

test('a film that fails gets a new player, and the next film plays', async () => {
  const { log, manager } = start()
  await manager.changeVideoSource('damaged')
  expect(log).toEqual(['open damaged', 'dispose', 'open damaged'])
  expect(manager.controllerVersion).toBe(2)

  await manager.changeVideoSource('a')
  expect(log.slice(-2)).toEqual(['open a', 'play'])
})

test('a film that takes its time plays when it comes, and the next one doesn’t wait for it', async () => {
  const { log, manager } = start()
  await manager.changeVideoSource('stalled')
  await manager.changeVideoSource('a')
  expect(log).toEqual(['open stalled', 'play', 'open a', 'play'])
})
