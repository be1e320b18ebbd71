import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { signInTestUser } from '../core/testing/signInTestUser'
import { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import type { AudioPlayerManager, PlayerStatus } from '../platform/media/AudioPlayerManager'
import { storedGameSettings } from '../user/storedGameSettings'
import { playedVoices } from './playedVoices'
import { VoiceAutoplay } from './VoiceAutoplay'
import { VoicePlayerManagerMulti } from './VoicePlayerManagerMulti'

let playedUrls: string[]
let voicePlayer: VoicePlayerManagerMulti
let emitStatus: (status: PlayerStatus) => void

beforeEach(() => {
  vi.useFakeTimers()
  signInTestUser('ana')
  storedGameSettings.setGameIsMuted(false)
  playedUrls = []
  const player = {
    onStatusChanged: (_: PlayerStatus) => {},
    async play(url: string) {
      playedUrls.push(url)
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
  emitStatus = (status) => player.onStatusChanged(status)
})
afterEach(() => vi.useRealTimers())

const appendAndWait = (...urls: string[]) => {
  voicePlayer.appendPlaylist(urls)
  vi.advanceTimersByTime(600)
}

test('plays what arrives one after another, each once', () => {
  voicePlayer.appendPlaylist(['a'])
  voicePlayer.appendPlaylist(['a', 'b'])
  expect(playedUrls).toEqual([])
  appendAndWait('c')
  expect(playedUrls).toEqual(['a'])
  emitStatus('stopped')
  emitStatus('stopped')
  emitStatus('stopped')
  expect([playedUrls, voicePlayer.currentUrl]).toEqual([['a', 'b', 'c'], undefined])
  appendAndWait('c', 'd')
  expect(playedUrls.at(-1)).toBe('d')
})

test('what was heard in a game is left out when it is opened again', () => {
  playedVoices.add('game', 'a')
  voicePlayer.setPlayedUrls(playedVoices.getUrls('game'))
  voicePlayer.setPlaylist(['a', 'b'], 'game')
  emitStatus('stopped')
  expect([playedUrls, playedVoices.getUrls('game')]).toEqual([['b'], ['a', 'b']])
})

test('of a long game the newest hundred voices stay known, whichever version of the app has noted them', () => {
  const urls = Array.from({ length: 150 }, (_, index) => `https://voice/${index}`)
  const separator = '#game_played_url#'
  locator.find(StorageService).storage.set(`long${separator}ana`, urls.join(separator))
  expect(playedVoices.getUrls('long')).toEqual(urls)
  playedVoices.add('long', 'new')
  expect(playedVoices.getUrls('long')).toEqual([...urls.slice(51), 'new'])
})

test('a muted game speaks only when it is asked to, and once', () => {
  storedGameSettings.setGameIsMuted(true)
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

test('a voice that can’t be had is tried once more when the next arrives, and the others follow', () => {
  appendAndWait('missing', 'a')
  emitStatus('error')
  expect([playedUrls, voicePlayer.currentUrl]).toEqual([['missing'], undefined])
  appendAndWait('b')
  for (const status of ['error', 'stopped', 'stopped'] as const) emitStatus(status)
  expect(playedUrls).toEqual(['missing', 'missing', 'a', 'b'])
})

test('what waits is still read out after a moment of mute, and after a voice that was played elsewhere', () => {
  appendAndWait('a', 'b', 'c')
  voicePlayer.pause()
  voicePlayer.resume()
  emitStatus('stopped')
  for (const end of [() => emitStatus('stopped'), () => voicePlayer.playVoice('elsewhere')]) {
    voicePlayer.suspend()
    voicePlayer.playVoice('elsewhere')
    end()
    voicePlayer.resumeAfterSuspend()
  }
  emitStatus('stopped')
  expect(playedUrls).toEqual(['a', 'b', 'elsewhere', 'b', 'elsewhere', 'b', 'c'])
})

test('of a game that was left nothing is read out', () => {
  voicePlayer.appendPlaylist(['a'])
  voicePlayer.stop()
  vi.advanceTimersByTime(600)
  expect(playedUrls).toEqual([])
})

test('whoever comes into a running game hears the story so far, and then what was told meanwhile', async () => {
  locator.delete(VoicePlayerManagerMulti)
  locator.put(VoicePlayerManagerMulti, () => voicePlayer)
  const said = (name: string) => new GroupChatMessageModel({ voice: { uri: `https://${name}` } })
  const beneath = new VoiceAutoplay('a game beneath', true)
  beneath.activate()
  const game = new VoiceAutoplay('game', true)
  game.activate()
  new VoiceAutoplay('a chat above', false).activate()
  game.holdNewMessages()
  game.handleMessage(said('3'))
  void game.playHistory([said('2'), said('1')])
  beneath.handleMessage(said('0'))
  game.handleMessage(said('4'))
  await vi.advanceTimersByTimeAsync(5000)
  for (let count = 0; count < 4; count++) emitStatus('stopped')
  expect(playedUrls).toEqual(['1', '2', '3', '4'].map((name) => `https://${name}`))
})
