import { action, makeObservable, observable } from 'mobx'
import { locator } from '../core/ServiceLocator'
import type { ImGroupId } from '../model/group/ids'
import { AudioPlayerManager, type PlayerStatus } from '../platform/media/AudioPlayerManager'
import { storedGameSettings } from '../user/storedGameSettings'
import { playedVoices } from './playedVoices'

/** Messages that arrive together are queued together. */
const appendDebounceMs = 500

/** The voices of a game, one after another; those that the user has heard are left out. */
export class VoicePlayerManagerMulti {
  /** Fetched, played or paused now. */
  currentUrl: string | undefined
  currentState: PlayerStatus = 'stopped'

  private playlist: string[] = []
  private pendingUrls: string[] = []
  private readonly playedUrls = new Set<string>()
  /** Those that could not be had. Each is tried once more when the next one arrives. */
  private readonly failedUrls = new Set<string>()
  /** Set while the game is out of sight: the voice that it had then, and whether that was interrupted. */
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
    const known = new Set([...this.playlist, ...this.pendingUrls])
    const news = urls.filter((url) => url && !known.has(url))
    if (news.length === 0) return
    this.pendingUrls.push(...news)
    clearTimeout(this.timer)
    this.timer = setTimeout(() => this.playPending(), appendDebounceMs)
  }

  /** Begins with the voices of a game that is opened, oldest first. What is heard from now on is noted for the group. */
  setPlaylist(urls: readonly string[], imGroupId: ImGroupId): void {
    this.playlist = [...urls]
    this.imGroupId = imGroupId
    this.playNext(0)
  }

  setPlayedUrls(urls: readonly string[]): void {
    for (const url of urls) this.playedUrls.add(url)
  }

  /** A tap on a voice: plays it, also in a muted game, or pauses it. */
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

  /** The game is out of sight: what arrives waits, too. */
  suspend(): void {
    const wasPlaying = ['loading', 'playing'].includes(this.currentState)
    this.suspendedState ??= { url: this.currentUrl, wasPlaying }
    void this.player.pause()
  }

  /** It is in sight again. */
  resumeAfterSuspend(): void {
    const { url, wasPlaying } = this.suspendedState ?? {}
    this.suspendedState = undefined
    // The user has listened to another one meanwhile, and paused it.
    if (this.currentUrl !== url && this.currentState === 'paused') this.currentUrl = undefined
    if (wasPlaying && this.currentUrl) this.resume()
    else this.playNext(0)
  }

  /** What was told until now needn't be read out any more. */
  skipAll(): void {
    this.playlist.push(...this.pendingUrls.splice(0))
    for (const url of this.playlist) this.playedUrls.add(url)
    this.currentUrl = undefined
    void this.player.stop()
  }

  /** The game is over or left: nothing of it is played any more. */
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

  /** From 0 to 1; a film of the game speaks for itself. */
  setPlayerVolume(volume: number): void {
    this.player.setVolume(volume)
  }

  private get isMuted(): boolean {
    return storedGameSettings.getGameIsMuted()
  }

  private playPending(): void {
    const last = this.playlist.at(-1)
    this.playlist.push(...this.pendingUrls)
    this.pendingUrls = []
    // Nobody wants to hear it later, when the story is somewhere else.
    if (this.isMuted && this.currentState !== 'playing') this.skipAll()
    else this.playNext(last && this.playedUrls.has(last) ? this.playlist.indexOf(last) + 1 : 0)
  }

  private playNext(from: number): void {
    if (this.isMuted || this.suspendedState || this.currentUrl) return
    const next = this.playlist.slice(from).find((url) => !this.playedUrls.has(url))
    if (next) this.startVoice(next)
  }

  private startVoice(url: string): void {
    this.currentUrl = url
    void this.player.play(url)
  }

  private handleStatus(status: PlayerStatus): void {
    this.currentState = status
    const url = this.currentUrl
    if (!url || (status !== 'stopped' && status !== 'error')) return
    this.currentUrl = undefined
    if (status === 'error' && !this.failedUrls.has(url)) {
      this.failedUrls.add(url)
      return
    }
    this.playedUrls.add(url)
    if (status === 'stopped' && this.imGroupId) playedVoices.add(this.imGroupId, url)
    this.playNext(this.playlist.indexOf(url) + 1)
  }
}
