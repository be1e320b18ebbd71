import { action, makeObservable, observable } from 'mobx'
import { locator } from '../core/ServiceLocator'
import type { ImGroupId } from '../model/group/ids'
import { AudioPlayerManager, type PlayerStatus } from '../platform/media/AudioPlayerManager'
import { storedGameData } from '../user/storedGameData'
import { playedGameVoices } from './playedGameVoices'

/** Messages that arrive within this time are added together. */
const appendDebounceMs = 500

/** Plays the voices of a game one after another, except for those that the user has already heard. */
export class VoicePlayerManagerMulti {
  /** The voice that is loading, playing or paused. */
  currentUrl: string | undefined
  currentState: PlayerStatus = 'stopped'

  private playlist: string[] = []
  private pendingUrls: string[] = []
  private readonly playedUrls = new Set<string>()
  /** Voices that failed to load. Each is retried once, when the next one arrives. */
  private readonly failedUrls = new Set<string>()
  /** Set by `suspend`: the voice that was current at that time, and whether it was playing. */
  private suspendedState: { url: string | undefined; wasPlaying: boolean } | undefined
  private timer: ReturnType<typeof setTimeout> | undefined
  private imGroupId = ''

  static get instance(): VoicePlayerManagerMulti {
    return locator.put(VoicePlayerManagerMulti, () => new VoicePlayerManagerMulti())
  }

  constructor(private readonly player = new AudioPlayerManager()) {
    makeObservable<this, 'startVoice' | 'handleStatus'>(this, {
      currentUrl: observable,
      currentState: observable,
      startVoice: action,
      handleStatus: action,
      resumeAfterSuspend: action,
      skipAll: action,
      stop: action,
    })
    player.onStatusChanged = (status) => this.handleStatus(status)
  }

  get firstUrl(): string {
    return this.playlist[0] ?? ''
  }

  appendPlaylist(urls: readonly string[]): void {
    const queuedUrls = new Set([...this.playlist, ...this.pendingUrls])
    const newUrls = urls.filter((url) => url && !queuedUrls.has(url))
    if (newUrls.length === 0) return
    this.pendingUrls.push(...newUrls)
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.playPending(), appendDebounceMs)
  }

  /**
   * Plays the voices of a game that was just opened, oldest first. From now on, stores for its group which voices were
   * played.
   */
  setPlaylist(urls: readonly string[], imGroupId: ImGroupId): void {
    this.playlist = [...urls]
    this.imGroupId = imGroupId
    this.playNextIfIdle(0)
  }

  setPlayedUrls(urls: readonly string[]): void {
    for (const url of urls) this.playedUrls.add(url)
  }

  /** For a tap on a voice: plays it, even in a muted game, or pauses it. */
  playVoice(url: string): void {
    if (url !== this.currentUrl) this.startVoice(url)
    else if (this.currentState === 'playing') this.pause()
    else this.resume()
  }

  pause(): void {
    void this.player.pause()
  }

  resume(): void {
    if (this.currentUrl) void this.player.resume()
  }

  /** Call when the game is covered or the user starts to talk. New voices have to wait, too. */
  suspend(): void {
    const wasPlaying = ['loading', 'playing'].includes(this.currentState)
    this.suspendedState ??= { url: this.currentUrl, wasPlaying }
    void this.player.pause()
  }

  /** Call when the game is visible again and the user isn't talking. Continues with the voice that was interrupted. */
  resumeAfterSuspend(): void {
    const { url, wasPlaying } = this.suspendedState ?? {}
    this.suspendedState = undefined
    // Drop a voice that the user has played and paused in the meantime.
    if (this.currentUrl !== url && this.currentState === 'paused') this.currentUrl = undefined
    if (wasPlaying && this.currentUrl) this.resume()
    else this.playNextIfIdle(0)
  }

  /** Stops, and marks all voices so far as played. */
  skipAll(): void {
    this.playlist.push(...this.pendingUrls.splice(0))
    for (const url of this.playlist) this.playedUrls.add(url)
    this.currentUrl = undefined
    void this.player.stop()
  }

  /** Call when the game is over or the user leaves it. */
  stop(): void {
    clearTimeout(this.timer)
    this.pendingUrls = []
    this.playlist = []
    this.playedUrls.clear()
    this.failedUrls.clear()
    this.suspendedState = undefined
    this.currentUrl = undefined
    void this.player.stop()
  }

  /** From 0 to 1. Set to 0 while a generated video plays, which has its own sound. */
  setPlayerVolume(volume: number): void {
    this.player.setVolume(volume)
  }

  private get isMuted(): boolean {
    return storedGameData.getGameIsMuted()
  }

  private playPending(): void {
    const lastUrl = this.playlist.at(-1)
    this.playlist.push(...this.pendingUrls)
    this.pendingUrls = []
    // Skip what arrives while muted, because the story has moved on when the user unmutes.
    if (this.isMuted && this.currentState !== 'playing') {
      this.skipAll()
      return
    }
    // Once the last voice has been played, don't go back to earlier ones that the user has skipped.
    const wasLastPlayed = lastUrl && this.playedUrls.has(lastUrl)
    this.playNextIfIdle(wasLastPlayed ? this.playlist.indexOf(lastUrl) + 1 : 0)
  }

  private playNextIfIdle(startIndex: number): void {
    if (this.isMuted || this.suspendedState || this.currentUrl) return
    const next = this.playlist.slice(startIndex).find((url) => !this.playedUrls.has(url))
    if (next) this.startVoice(next)
  }

  private startVoice(url: string): void {
    this.currentUrl = url
    void this.player.play(url)
  }

  private handleStatus(status: PlayerStatus): void {
    this.currentState = status
    const url = this.currentUrl
    const hasEnded = status === 'stopped' || status === 'error'
    if (!url || !hasEnded) return
    this.currentUrl = undefined
    if (status === 'error' && !this.failedUrls.has(url)) {
      this.failedUrls.add(url)
      return
    }
    this.playedUrls.add(url)
    if (status === 'stopped' && this.imGroupId) playedGameVoices.add(this.imGroupId, url)
    this.playNextIfIdle(this.playlist.indexOf(url) + 1)
  }
}
