// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../core/EventBus'
import { GroupNotificationInitEvent } from '../core/events/GroupNotificationInitEvent'
import { locator } from '../core/ServiceLocator'
import { signInTestUser } from '../core/testing/signInTestUser'
import type { AudioPlayerManager, PlayerStatus } from '../platform/media/AudioPlayerManager'
import { videoPlayerManager } from '../platform/media/VideoPlayerManager'
import { VoicePlayerManagerMulti } from '../voice/VoicePlayerManagerMulti'
import { GameSound } from './GameSound'

/** Plays at once what it is given. */
class FakePlayer {
  url = ''
  status: PlayerStatus = 'stopped'
  volume = 1
  onStatusChanged = (_: PlayerStatus) => {}
  setLooping() {}
  dispose() {}
  play = (url: string) => this.setStatus('playing', url)
  pause = () => this.setStatus('paused')
  resume = () => this.setStatus('playing')
  stop = () => this.setStatus('stopped')
  setVolume(volume: number) {
    this.volume = volume
  }
  private async setStatus(status: PlayerStatus, url = this.url) {
    this.url = url
    this.status = status
    this.onStatusChanged(status)
  }
}

const scene = {}
let players: FakePlayer[]
let voicePlayer: FakePlayer
let sound: GameSound
const getAudibleUrls = () =>
  [...players, voicePlayer].flatMap(({ url, status, volume }) =>
    status === 'playing' && volume > 0 ? url : [],
  )

beforeEach(() => {
  vi.useFakeTimers()
  signInTestUser('ana')
  players = []
  voicePlayer = new FakePlayer()
  const voices = new VoicePlayerManagerMulti(voicePlayer as unknown as AudioPlayerManager)
  locator.delete(VoicePlayerManagerMulti)
  locator.put(VoicePlayerManagerMulti, () => voices)
  sound = new GameSound(() => {
    players.push(new FakePlayer())
    return players.at(-1) as unknown as AudioPlayerManager
  })
  sound.activateScene(scene)
  sound.playMusic('music')
  voices.playVoice('voice')
  return () => {
    sound.deactivateScene(scene)
    vi.useRealTimers()
  }
})

test('everything falls silent while the room is covered, and goes on afterwards', () => {
  const film = vi.spyOn(videoPlayerManager, 'pauseVideo')
  sound.playSoundEffect('door')
  expect(getAudibleUrls()).toEqual(['music', 'door', 'voice'])

  sound.setInterruptions({ isHidden: true })
  sound.playSoundEffect('storm')
  sound.playMusic('other music')
  expect(getAudibleUrls()).toEqual([])
  expect(film).toHaveBeenCalled()

  sound.setInterruptions({ isHidden: false })
  expect(getAudibleUrls()).toEqual(['other music', 'door', 'voice'])
})

test('music and films that could not be had come with the network', async () => {
  const film = vi.spyOn(videoPlayerManager, 'changeVideoSource').mockResolvedValue()
  await sound.playBackgroundVideo('storm.mp4')
  players[0]!.status = 'error'
  eventBus.fire(new GroupNotificationInitEvent())
  await Promise.resolve()
  expect([getAudibleUrls(), film.mock.calls]).toEqual([
    ['music', 'voice'],
    [['storm.mp4'], ['storm.mp4']],
  ])
})

test('nothing speaks or sounds into the open microphone, and what was told meanwhile follows', () => {
  sound.setInterruptions({ isUserTalking: true })
  VoicePlayerManagerMulti.instance.appendPlaylist(['answer'])
  sound.playSoundEffect('door')
  vi.advanceTimersByTime(1000)
  expect(getAudibleUrls()).toEqual(['music'])
  sound.setInterruptions({ isUserTalking: false })
  expect(getAudibleUrls()).toEqual(['music', 'door', 'answer'])
})

test('the music steps back for a voice, and comes again after it', () => {
  vi.advanceTimersByTime(1000)
  expect(players[0]!.volume).toBeCloseTo(0.3)
  void voicePlayer.stop()
  vi.advanceTimersByTime(1000)
  expect(players[0]!.volume).toBe(1)
})

test.each([
  { isAll: true, isMusic: false, still: [] },
  { isAll: false, isMusic: true, still: ['voice'] },
])('mutes $still', ({ isAll, isMusic, still }) => {
  sound.setGlobalMute(isAll)
  sound.setBgMMute(isMusic)
  sound.playSoundEffect('door')
  expect(getAudibleUrls()).toEqual(still)
  sound.setGlobalMute(false)
  sound.setBgMMute(false)
  vi.advanceTimersByTime(100)
  expect(getAudibleUrls()).toEqual(['music', 'door', 'voice'])
})
