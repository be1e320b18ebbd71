import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { signInTestUser } from '../core/testing/signInTestUser'
import type { AudioPlayerManager, PlayerStatus } from '../platform/media/AudioPlayerManager'
import { storedGameSettings } from '../user/storedGameSettings'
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
    setMode() {},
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

test('a voice that cannot be played ends the sequence, and leaving the game everything', () => {
  append('a', 'b')
  tell('error')
  expect([heard, voices.currentUrl]).toEqual([['a'], undefined])
  voices.appendPlaylist(['c'])
  voices.stop()
  vi.advanceTimersByTime(600)
  expect(heard).toEqual(['a'])
})
