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
class Player {
  url = ''
  status: PlayerStatus = 'stopped'
  volume = 1
  onStatusChanged = (_: PlayerStatus) => {}
  setLooping() {}
  dispose() {}
  play = (url: string) => this.become('playing', url)
  pause = () => this.become('paused')
  resume = () => this.become('playing')
  stop = () => this.become('stopped')
  setVolume(volume: number) {
    this.volume = volume
  }
  private async become(status: PlayerStatus, url = this.url) {
    this.url = url
    this.status = status
    this.onStatusChanged(status)
  }
}

const room = {}
let players: Player[]
let voice: Player
let sound: GameSound
const heard = () =>
  [...players, voice].flatMap(({ url, status, volume }) => (status === 'playing' && volume > 0 ? url : []))

beforeEach(() => {
  vi.useFakeTimers()
  signInTestUser('ana')
  players = []
  voice = new Player()
  const voices = new VoicePlayerManagerMulti(voice as unknown as AudioPlayerManager)
  locator.delete(VoicePlayerManagerMulti)
  locator.put(VoicePlayerManagerMulti, () => voices)
  sound = new GameSound(() => {
    players.push(new Player())
    return players.at(-1) as unknown as AudioPlayerManager
  })
  sound.enter(room)
  sound.playMusic('music')
  voices.playVoice('voice')
  return () => {
    sound.leave(room)
    vi.useRealTimers()
  }
})

test('everything falls silent while the room is covered, and goes on afterwards', () => {
  const film = vi.spyOn(videoPlayerManager, 'pauseVideo')
  sound.playPlot('door')
  expect(heard()).toEqual(['music', 'door', 'voice'])

  sound.set({ isCovered: true })
  sound.playPlot('storm')
  sound.playMusic('other music')
  expect(heard()).toEqual([])
  expect(film).toHaveBeenCalled()

  sound.set({ isCovered: false })
  expect(heard()).toEqual(['other music', 'door', 'voice'])
})

test('music and films that could not be had come with the network', async () => {
  const film = vi.spyOn(videoPlayerManager, 'changeVideoSource').mockResolvedValue()
  await sound.playFilm('storm.mp4')
  players[0]!.status = 'error'
  eventBus.fire(new GroupNotificationInitEvent())
  await Promise.resolve()
  expect([heard(), film.mock.calls]).toEqual([
    ['music', 'voice'],
    [['storm.mp4'], ['storm.mp4']],
  ])
})

test('nothing speaks or sounds into the open microphone, and what was told meanwhile follows', () => {
  sound.set({ isTalking: true })
  VoicePlayerManagerMulti.instance.appendPlaylist(['answer'])
  sound.playPlot('door')
  vi.advanceTimersByTime(1000)
  expect(heard()).toEqual(['music'])
  sound.set({ isTalking: false })
  expect(heard()).toEqual(['music', 'door', 'answer'])
})

test('the music steps back for a voice, and comes again after it', () => {
  vi.advanceTimersByTime(1000)
  expect(players[0]!.volume).toBeCloseTo(0.3)
  void voice.stop()
  vi.advanceTimersByTime(1000)
  expect(players[0]!.volume).toBe(1)
})

test.each([
  { isAll: true, isMusic: false, still: [] },
  { isAll: false, isMusic: true, still: ['voice'] },
])('mutes $still', ({ isAll, isMusic, still }) => {
  sound.setGlobalMute(isAll)
  sound.setBgMMute(isMusic)
  sound.playPlot('door')
  expect(heard()).toEqual(still)
  sound.setGlobalMute(false)
  sound.setBgMMute(false)
  vi.advanceTimersByTime(100)
  expect(heard()).toEqual(['music', 'door', 'voice'])
})
