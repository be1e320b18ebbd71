// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from 'vitest'
import { eventBus } from '../core/EventBus'
import { GroupNotificationInitEvent } from '../core/events/GroupNotificationInitEvent'
import { locator } from '../core/ServiceLocator'
import { signInTestUser } from '../core/testing/signInTestUser'
import type { AudioPlayerManager, PlayerStatus } from '../platform/media/AudioPlayerManager'
import { gameBackgroundVideo } from '../platform/media/VideoPlayerManager'
import { VoicePlayerManagerMulti } from '../voice/VoicePlayerManagerMulti'
import { GameAudioMixer } from './GameAudioMixer'

/** Starts playing immediately. */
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
let sound: GameAudioMixer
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
  sound = new GameAudioMixer(() => {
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

test('pauses all audio while the game is covered, and resumes it afterwards', () => {
  const pauseVideo = vi.spyOn(gameBackgroundVideo, 'pauseVideo')
  sound.playSoundEffect('door')
  expect(getAudibleUrls()).toEqual(['music', 'door', 'voice'])

  sound.setInterruptions({ isHidden: true })
  sound.playSoundEffect('storm')
  sound.playMusic('other music')
  expect(getAudibleUrls()).toEqual([])
  expect(pauseVideo).toHaveBeenCalled()

  sound.setInterruptions({ isHidden: false })
  expect(getAudibleUrls()).toEqual(['other music', 'door', 'voice'])
})

test('retries music and videos that failed to load when the connection is back', async () => {
  const changeVideoSource = vi.spyOn(gameBackgroundVideo, 'changeVideoSource').mockResolvedValue()
  await sound.playBackgroundVideo('storm.mp4')
  players[0]!.status = 'error'
  eventBus.fire(new GroupNotificationInitEvent())
  await Promise.resolve()
  expect([getAudibleUrls(), changeVideoSource.mock.calls]).toEqual([
    ['music', 'voice'],
    [['storm.mp4'], ['storm.mp4']],
  ])
})

test('holds back voices and sound effects while the user is talking, and plays them afterwards', () => {
  sound.setInterruptions({ isUserTalking: true })
  VoicePlayerManagerMulti.instance.appendPlaylist(['answer'])
  sound.playSoundEffect('door')
  vi.advanceTimersByTime(1000)
  expect(getAudibleUrls()).toEqual(['music'])
  sound.setInterruptions({ isUserTalking: false })
  expect(getAudibleUrls()).toEqual(['music', 'door', 'answer'])
})

test('lowers the music while a voice is playing', () => {
  vi.advanceTimersByTime(1000)
  expect(players[0]!.volume).toBeCloseTo(0.3)
  void voicePlayer.stop()
  vi.advanceTimersByTime(1000)
  expect(players[0]!.volume).toBe(1)
})

test.each([
  { isAllMuted: true, isMusicMuted: false, audible: [] },
  { isAllMuted: false, isMusicMuted: true, audible: ['voice'] },
])(
  'plays $audible (all muted: $isAllMuted, music muted: $isMusicMuted)',
  ({ isAllMuted, isMusicMuted, audible }) => {
    sound.setGlobalMute(isAllMuted)
    sound.setBgMMute(isMusicMuted)
    sound.playSoundEffect('door')
    expect(getAudibleUrls()).toEqual(audible)
    sound.setGlobalMute(false)
    sound.setBgMMute(false)
    vi.advanceTimersByTime(100)
    expect(getAudibleUrls()).toEqual(['music', 'door', 'voice'])
  },
)
