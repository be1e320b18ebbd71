import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { signInTestUser } from '../core/testing/signInTestUser'
import { GroupChatMessageModel } from '../model/message/GroupChatMessageModel'
import type { AudioPlayerManager, PlayerStatus } from '../platform/media/AudioPlayerManager'
import { storedGameSettings } from '../user/storedGameSettings'
import { GameVoices } from './GameVoices'
import { playedVoices } from './playedVoices'
import { VoicePlayerManagerMulti } from './VoicePlayerManagerMulti'

let heard: string[]
let voices: VoicePlayerManagerMulti
let tell: (status: PlayerStatus) => void

beforeEach(() => {
  vi.useFakeTimers()
  signInTestUser('ana')
  storedGameSettings.setGameIsMuted(false)
  heard = []
  const player = {
    onStatusChanged: (_: PlayerStatus) => {},
    async play(url: string) {
      heard.push(url)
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
  voices = new VoicePlayerManagerMulti(player as unknown as AudioPlayerManager)
  tell = (status) => player.onStatusChanged(status)
})
afterEach(() => vi.useRealTimers())

const append = (...urls: string[]) => {
  voices.appendPlaylist(urls)
  vi.advanceTimersByTime(600)
}

test('plays what arrives one after another, each once', () => {
  voices.appendPlaylist(['a'])
  voices.appendPlaylist(['a', 'b'])
  expect(heard).toEqual([])
  append('c')
  expect(heard).toEqual(['a'])
  tell('stopped')
  tell('stopped')
  tell('stopped')
  expect([heard, voices.currentUrl]).toEqual([['a', 'b', 'c'], undefined])
  append('c', 'd')
  expect(heard.at(-1)).toBe('d')
})

test('what was heard in a game is left out when it is opened again', () => {
  playedVoices.add('game', 'a')
  voices.setPlayedUrls(playedVoices.of('game'))
  voices.setPlaylist(['a', 'b'], 'game')
  tell('stopped')
  expect([heard, playedVoices.of('game')]).toEqual([['b'], ['a', 'b']])
})

test('of a long game the newest hundred voices stay known, whichever version of the app has noted them', () => {
  const urls = Array.from({ length: 150 }, (_, index) => `https://voice/${index}`)
  const separator = '#game_played_url#'
  locator.find(StorageService).storage.set(`long${separator}ana`, urls.join(separator))
  expect(playedVoices.of('long')).toEqual(urls)
  playedVoices.add('long', 'new')
  expect(playedVoices.of('long')).toEqual([...urls.slice(51), 'new'])
})

test('a muted game speaks only when it is asked to, and once', () => {
  storedGameSettings.setGameIsMuted(true)
  append('a', 'b')
  expect(heard).toEqual([])
  voices.playVoice('a')
  expect(voices).toMatchObject({ currentUrl: 'a', currentState: 'playing' })
  voices.playVoice('a')
  expect(voices.currentState).toBe('paused')
  voices.playVoice('a')
  tell('stopped')
  expect(heard).toEqual(['a'])
})

test('a voice that can’t be had is tried once more when the next arrives, and the others follow', () => {
  append('missing', 'a')
  tell('error')
  expect([heard, voices.currentUrl]).toEqual([['missing'], undefined])
  append('b')
  for (const status of ['error', 'stopped', 'stopped'] as const) tell(status)
  expect(heard).toEqual(['missing', 'missing', 'a', 'b'])
})

test('what waits is still read out after a moment of mute, and after a voice that was played elsewhere', () => {
  append('a', 'b', 'c')
  voices.pause()
  voices.resume()
  tell('stopped')
  for (const end of [() => tell('stopped'), () => voices.playVoice('elsewhere')]) {
    voices.hold()
    voices.playVoice('elsewhere')
    end()
    voices.release()
  }
  tell('stopped')
  expect(heard).toEqual(['a', 'b', 'elsewhere', 'b', 'elsewhere', 'b', 'c'])
})

test('of a game that was left nothing is read out', () => {
  voices.appendPlaylist(['a'])
  voices.stop()
  vi.advanceTimersByTime(600)
  expect(heard).toEqual([])
})

test('whoever comes into a running game hears the story so far, and then what was told meanwhile', async () => {
  locator.delete(VoicePlayerManagerMulti)
  locator.put(VoicePlayerManagerMulti, () => voices)
  const said = (name: string) => new GroupChatMessageModel({ voice: { uri: `https://${name}` } })
  const beneath = new GameVoices('a game beneath', true)
  beneath.open()
  const game = new GameVoices('game', true)
  game.open()
  new GameVoices('a chat above', false).open()
  game.wait()
  game.hear(said('3'))
  void game.tell([said('2'), said('1')])
  beneath.hear(said('0'))
  game.hear(said('4'))
  await vi.advanceTimersByTimeAsync(5000)
  for (let count = 0; count < 4; count++) tell('stopped')
  expect(heard).toEqual(['1', '2', '3', '4'].map((name) => `https://${name}`))
})
