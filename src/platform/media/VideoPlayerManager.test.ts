/*
 * Checks how the manager switches, retries and resumes videos without a real video element. Each
 * test gets a manager whose factory builds fake players that share one log, so the log keeps the
 * order of calls even across a replaced player. Pausing isn't logged, so the expected logs leave
 * it out.
 */
import { expect, test } from 'vitest'
import { type LoopingVideoPlayer, VideoStalledError } from './LoopingVideoPlayer'
import { VideoPlayerManager } from './VideoPlayerManager'

/** Uses fake players that log their calls, and fail to load the URLs "damaged" and "stalled". */
function createManager() {
  const log: string[] = []
  const create = () => {
    const player = {
      isInitialized: false,
      setSource: async (url: string) => {
        log.push(`open ${url}`)
        if (url === 'damaged') throw new Error(url)
        // The error type picks the manager's path: this one keeps the player and calls `play`,
        // while a plain error replaces the player.
        if (url === 'stalled') throw new VideoStalledError(url)
        player.isInitialized = true
      },
      play: async () => void log.push('play'),
      pause: () => {},
      setVolume: (volume: number) => log.push(`volume ${volume}`),
      dispose: () => log.push('dispose'),
    }
    return player as unknown as LoopingVideoPlayer
  }
  return { log, manager: new VideoPlayerManager(create) }
}

test('uses one player for all videos, and does not reload the current video', async () => {
  const { log, manager } = createManager()
  manager.setVolume(1)
  await Promise.all([manager.changeVideoSource('a'), manager.changeVideoSource('ignored')])
  await manager.changeVideoSource('a')
  manager.scheduleDispose()
  await manager.changeVideoSource('b')
  manager.setVolume(2)

  // The first `setVolume` leaves no entry, because there is no player yet. "ignored" arrives
  // during the switch to "a" and is dropped, the second "a" only plays, and volume 2 is clamped to
  // 1.
  expect(log).toEqual(['open a', 'play', 'play', 'open b', 'play', 'volume 1'])
  expect(manager.controllerVersion).toBe(1)
})

test('retries a damaged video with a new player, and still plays the next video', async () => {
  const { log, manager } = createManager()
  await manager.changeVideoSource('damaged')
  // The retry fails as well, but disposes nothing more, so the version stays at 2 and "a" reuses
  // that player.
  expect(log).toEqual(['open damaged', 'dispose', 'open damaged'])
  expect(manager.controllerVersion).toBe(2)

  await manager.changeVideoSource('a')
  expect(log.slice(-2)).toEqual(['open a', 'play'])
})

test('lets a stalled video start later, and plays the next one without waiting for it', async () => {
  const { log, manager } = createManager()
  await manager.changeVideoSource('stalled')
  await manager.changeVideoSource('a')
  expect(log).toEqual(['open stalled', 'play', 'open a', 'play'])
})

test('does not reject if the browser refuses to resume the current video, such as in low power mode', async () => {
  const { manager } = createManager()
  await manager.changeVideoSource('a')
  manager.controller!.play = () => Promise.reject(new DOMException('not now', 'NotAllowedError'))
  await expect(manager.changeVideoSource('a')).resolves.toBeUndefined()
})
