/*
 * Runs the playlist manager against a fake audio player. Statuses that a real player would report
 * by itself, such as the end of a voice or a load error, are emitted by the tests. Fake timers
 * control the append debounce and the delay before a game's history. `playedUrls` records the
 * calls to `play` in order, so a resumed voice adds no entry, while one that starts over does.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { signInTestUser } from '../core/testing/signInTestUser'
import { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import type { AudioPlayerManager, PlayerStatus } from '../platform/media/AudioPlayerManager'
import { storedGameData } from '../user/storedGameData'
import { playedGameVoices } from './playedGameVoices'
import { VoiceAutoplay } from './VoiceAutoplay'
import { VoicePlayerManagerMulti } from './VoicePlayerManagerMulti'

let playedUrls: string[]
let voicePlayer: VoicePlayerManagerMulti
let emitStatus: (status: PlayerStatus) => void

beforeEach(() => {
  vi.useFakeTimers()
  signInTestUser('ana')
  storedGameData.setGameIsMuted(false)
  playedUrls = []
  const player = {
    onStatusChanged: (_: PlayerStatus) => {},
    async play(url: string) {
      playedUrls.push(url)
      // Arrives before `play` returns, since an async function runs synchronously up to its first
      // await. The tests can therefore check the state without waiting.
      this.onStatusChanged('playing')
    },
    async pause() {
      this.onStatusChanged('paused')
    },
    async resume() {
      this.onStatusChanged('playing')
    },
    async stop() {
      this.onStatusChanged('stopped')
    },
  }
  voicePlayer = new VoicePlayerManagerMulti(player as unknown as AudioPlayerManager)
  // Looks up the handler at each call, because the manager's constructor has replaced the one
  // defined above.
  emitStatus = (status) => player.onStatusChanged(status)
})
afterEach(() => vi.useRealTimers())

/**
 * 600 ms outlasts the debounce of 500 ms, so the voices are in the playlist when this returns.
 */
const appendAndWait = (...urls: string[]) => {
  voicePlayer.appendPlaylist(urls)
  vi.advanceTimersByTime(600)
}

test('plays new voices one after another, each only once', () => {
  voicePlayer.appendPlaylist(['a'])
  voicePlayer.appendPlaylist(['a', 'b'])
  expect(playedUrls).toEqual([])
  appendAndWait('c')
  expect(playedUrls).toEqual(['a'])
  emitStatus('stopped')
  emitStatus('stopped')
  emitStatus('stopped')
  expect([playedUrls, voicePlayer.currentUrl]).toEqual([['a', 'b', 'c'], undefined])
  // 'c' is still in the playlist, so only 'd' is added, and playback goes on behind 'c'.
  appendAndWait('c', 'd')
  expect(playedUrls.at(-1)).toBe('d')
})

test('skips voices that the user has already heard when the game is opened again', () => {
  playedGameVoices.add('game', 'a')
  voicePlayer.setPlayedUrls(playedGameVoices.getUrls('game'))
  voicePlayer.setPlaylist(['a', 'b'], 'game')
  emitStatus('stopped')
  expect([playedUrls, playedGameVoices.getUrls('game')]).toEqual([['b'], ['a', 'b']])
})

test('shortens a longer list of played voices from an older app version to the newest 100', () => {
  const urls = Array.from({ length: 150 }, (_, index) => `https://voice/${index}`)
  const separator = '#game_played_url#'
  locator.find(StorageService).storage.set(`long${separator}ana`, urls.join(separator))
  expect(playedGameVoices.getUrls('long')).toEqual(urls)
  // 150 stored voices and the new one make 151. Keeping the last 100 drops the first 51, which
  // leaves 99 old ones and 'new'. Reading alone doesn't shorten the list.
  playedGameVoices.add('long', 'new')
  expect(playedGameVoices.getUrls('long')).toEqual([...urls.slice(51), 'new'])
})

test('a muted game only plays a voice that the user taps, and plays it once', () => {
  storedGameData.setGameIsMuted(true)
  // Voices that arrive while muted are marked as played at once. A tap still works, because
  // `playVoice` checks neither the mute setting nor the played voices.
  appendAndWait('a', 'b')
  expect(playedUrls).toEqual([])
  voicePlayer.playVoice('a')
  expect(voicePlayer).toMatchObject({ currentUrl: 'a', currentState: 'playing' })
  voicePlayer.playVoice('a')
  expect(voicePlayer.currentState).toBe('paused')
  voicePlayer.playVoice('a')
  emitStatus('stopped')
  expect(playedUrls).toEqual(['a'])
})

test('retries a voice that failed to load when the next one arrives, and then plays the others', () => {
  appendAndWait('missing', 'a')
  // The first error leaves 'missing' unplayed and starts nothing else. When 'b' arrives, the
  // search begins at the front again and finds 'missing'. Its second error marks it as played, so
  // 'a' follows.
  emitStatus('error')
  expect([playedUrls, voicePlayer.currentUrl]).toEqual([['missing'], undefined])
  appendAndWait('b')
  for (const status of ['error', 'stopped', 'stopped'] as const) emitStatus(status)
  expect(playedUrls).toEqual(['missing', 'missing', 'a', 'b'])
})

test('resumes the playlist after a pause, and repeats a voice that another one interrupted', () => {
  appendAndWait('a', 'b', 'c')
  voicePlayer.pause()
  voicePlayer.resume()
  emitStatus('stopped')
  // 'elsewhere' either ends by itself or is paused by a second tap. In both cases 'b' isn't marked
  // as played yet, so it starts over.
  for (const finish of [() => emitStatus('stopped'), () => voicePlayer.playVoice('elsewhere')]) {
    voicePlayer.suspend()
    voicePlayer.playVoice('elsewhere')
    finish()
    voicePlayer.resumeAfterSuspend()
  }
  emitStatus('stopped')
  expect(playedUrls).toEqual(['a', 'b', 'elsewhere', 'b', 'elsewhere', 'b', 'c'])
})

test('plays nothing after the user has left the game', () => {
  voicePlayer.appendPlaylist(['a'])
  voicePlayer.stop()
  vi.advanceTimersByTime(600)
  expect(playedUrls).toEqual([])
})

test('plays the story so far when a game is opened, and then the messages that arrived in the meantime', async () => {
  locator.delete(VoicePlayerManagerMulti)
  locator.put(VoicePlayerManagerMulti, () => voicePlayer)
  // `handleMessage` ignores addresses that don't start with 'http'.
  const messageWithVoice = (name: string) => new GroupChatMessageModel({ voice: { uri: `https://${name}` } })
  const gameBelow = new VoiceAutoplay('a game beneath', true)
  gameBelow.activate()
  const game = new VoiceAutoplay('game', true)
  game.activate()
  // A chat doesn't join the open games, so 'game' remains the top one and stays audible.
  new VoiceAutoplay('a chat above', false).activate()
  game.holdNewMessages()
  game.handleMessage(messageWithVoice('3'))
  // The history comes newest first and is reversed to 1, 2. Then follow 3, held before the call,
  // and 4, which arrives during the delay of 4000 ms. 0 is dropped, because its game isn't on top.
  void game.playHistory([messageWithVoice('2'), messageWithVoice('1')])
  gameBelow.handleMessage(messageWithVoice('0'))
  game.handleMessage(messageWithVoice('4'))
  // The async variant also lets promise callbacks run, which `playHistory` needs to continue after
  // its delay.
  await vi.advanceTimersByTimeAsync(5000)
  for (let count = 0; count < 4; count++) emitStatus('stopped')
  expect(playedUrls).toEqual(['1', '2', '3', '4'].map((name) => `https://${name}`))
})
