import { action, makeObservable, observable, reaction } from 'mobx'
import { onNetworkBack } from '../core/onNetworkBack'
import { AudioPlayerManager } from '../platform/media/AudioPlayerManager'
import type { VideoPlayerController } from '../platform/media/VideoPlayerController'
import { videoPlayerManager } from '../platform/media/VideoPlayerManager'
import { storedGameSettings } from '../user/storedGameSettings'
import { VoicePlayerManagerMulti } from '../voice/VoicePlayerManagerMulti'

export interface Hush {
  /** Something lies over the room, or the app is in the background. */
  isCovered: boolean
  /** The user talks to the phone. */
  isTalking: boolean
}

/** The music beneath a voice. */
const beneath = 0.3
/** So much louder or softer in each of its steps. */
const [fadeStep, fadeTime] = [0.1, 40]

/**
 * All that is heard in a game: its music, the sounds of the plot, voices, and films. Whoever changes something here
 * changes it for all of them together.
 */
export class GameSound {
  isGlobalMuted = false
  isMusicMuted = false

  /** Whose sounds these are. Of games above each other, the one in sight has them. */
  private scene: object | undefined
  private hush: Hush = { isCovered: false, isTalking: false }
  private music: AudioPlayerManager | undefined
  private musicUrl = ''
  private fading: ReturnType<typeof setInterval> | undefined
  private plot: AudioPlayerManager | undefined
  /** Behind the story. */
  private filmUrl = ''
  private isFilmChanging = false
  /** Made for the story, over all else. */
  private madeFilm: VideoPlayerController | undefined
  private stopListening = () => {}

  constructor(private readonly createPlayer = () => new AudioPlayerManager()) {
    makeObservable(this, {
      isGlobalMuted: observable,
      isMusicMuted: observable,
      enter: action,
      setGlobalMute: action,
      setBgMMute: action,
    })
  }

  belongsTo(scene: object): boolean {
    return scene === this.scene
  }

  /** The music of the scene before goes on until this one has its own. */
  enter(scene: object): void {
    const voices = VoicePlayerManagerMulti.instance
    voices.stop()
    this.stopListening()
    const endings = [
      reaction(
        () => voices.currentState === 'playing',
        () => this.mix(),
      ),
      onNetworkBack(() => this.hush.isCovered || this.goOn()),
    ]
    this.stopListening = () => {
      for (const end of endings) end()
    }
    this.scene = scene
    this.madeFilm = undefined
    this.isGlobalMuted = storedGameSettings.getGameIsMuted()
    this.isMusicMuted = storedGameSettings.getGameBgMusicMuted()
    this.set({ isCovered: false, isTalking: false })
  }

  leave(scene: object): void {
    if (scene !== this.scene) return
    this.scene = undefined
    this.stopListening()
    clearInterval(this.fading)
    this.music?.dispose()
    this.plot?.dispose()
    this.music = undefined
    this.plot = undefined
    this.musicUrl = ''
    this.filmUrl = ''
    this.madeFilm = undefined
    videoPlayerManager.scheduleDispose()
    VoicePlayerManagerMulti.instance.stop()
    VoicePlayerManagerMulti.instance.setPlayerVolume(1)
  }

  /** Again and again. What plays already goes on. */
  playMusic(url: string): void {
    if (!url || url === this.musicUrl) return
    this.musicUrl = url
    this.music ??= this.createPlayer()
    // Safari lets it sound by itself only if it was made soon after the tap that opened the game.
    this.plot ??= this.createPlayer()
    this.music.setLooping(true)
    this.mix()
    void this.music.play(url)
    if (this.hush.isCovered) void this.music.pause()
  }

  /** Once. */
  playPlot(url: string): void {
    if (!url || this.hush.isCovered) return
    this.plot ??= this.createPlayer()
    this.mix()
    void this.plot.play(url)
  }

  /** Empty for none. */
  async playFilm(url: string): Promise<void> {
    this.filmUrl = url
    if (this.isFilmChanging) return
    this.isFilmChanging = true
    for (let shown = ''; this.filmUrl && !this.hush.isCovered && shown !== this.filmUrl; ) {
      shown = this.filmUrl
      await videoPlayerManager.changeVideoSource(shown)
    }
    this.isFilmChanging = false
    this.mix()
    if (!this.filmUrl || this.hush.isCovered) videoPlayerManager.pauseVideo()
  }

  /** While it plays, the rest is silent. */
  setMadeFilm(film: VideoPlayerController | undefined): void {
    this.madeFilm = film
    this.mix()
  }

  set(change: Partial<Hush>): void {
    const before = this.hush
    this.hush = { ...before, ...change }
    const { isCovered, isTalking } = this.hush
    this.mix()
    const voices = VoicePlayerManagerMulti.instance
    if (isTalking && !before.isTalking) voices.stop()
    if (isCovered || isTalking) voices.hold()
    else if (before.isCovered || before.isTalking) voices.release()
    if (isCovered === before.isCovered) return
    if (isCovered) this.hold()
    else this.goOn()
  }

  setGlobalMute(isMuted: boolean): void {
    this.isGlobalMuted = isMuted
    storedGameSettings.setGameIsMuted(isMuted)
    const voices = VoicePlayerManagerMulti.instance
    if (isMuted) voices.pause()
    else voices.resume()
    this.mix()
  }

  setBgMMute(isMuted: boolean): void {
    this.isMusicMuted = isMuted
    storedGameSettings.setGameBgMusicMuted(isMuted)
    this.mix()
  }

  private mix(): void {
    const { hush, isGlobalMuted, isMusicMuted, madeFilm } = this
    const voices = VoicePlayerManagerMulti.instance
    const isQuiet = isGlobalMuted || isMusicMuted || !!madeFilm
    const isBeneath = hush.isTalking || voices.currentState === 'playing'
    this.fadeMusic(isQuiet ? 0 : isBeneath ? beneath : 1)
    this.plot?.setVolume(isQuiet || hush.isTalking ? 0 : 1)
    // A film that was on its way when the room was covered begins before it can be held.
    const isFilmQuiet = isGlobalMuted || hush.isTalking || hush.isCovered || !!madeFilm
    videoPlayerManager.setVolume(isFilmQuiet ? 0 : 1)
    madeFilm?.setVolume(isGlobalMuted ? 0 : 1)
    voices.setPlayerVolume(madeFilm ? 0 : 1)
  }

  /** Silence comes at once. */
  private fadeMusic(volume: number): void {
    clearInterval(this.fading)
    const { music } = this
    if (!music) return
    if (volume === 0 || music.status !== 'playing') {
      music.setVolume(volume)
      return
    }
    this.fading = setInterval(() => {
      const way = volume - music.volume
      music.setVolume(music.volume + Math.sign(way) * Math.min(fadeStep, Math.abs(way)))
      if (music.volume === volume) clearInterval(this.fading)
    }, fadeTime)
  }

  private hold(): void {
    void this.music?.pause()
    void this.plot?.pause()
    videoPlayerManager.pauseVideo()
  }

  /** Also with what couldn't be had until now. */
  private goOn(): void {
    if (this.music?.status === 'error') void this.music.play(this.musicUrl)
    else void this.music?.resume()
    if (this.plot?.status === 'paused') void this.plot.resume()
    if (this.filmUrl) void this.playFilm(this.filmUrl)
  }
}

export const gameSound = new GameSound()
