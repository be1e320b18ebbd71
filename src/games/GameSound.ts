import { action, computed, makeObservable, observable, observableRef, reaction } from 'mobx'
import { AudioPlayerManager } from '../platform/media/AudioPlayerManager'
import type { VideoPlayerController } from '../platform/media/VideoPlayerController'
import { videoPlayerManager } from '../platform/media/VideoPlayerManager'
import { storedGameSettings } from '../user/storedGameSettings'
import { VoicePlayerManagerMulti } from '../voice/VoicePlayerManagerMulti'

interface Hush {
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

  /** Who plays; a room that has been replaced says nothing any more. */
  private room: object | undefined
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
    makeObservable<this, 'hush'>(this, {
      hush: observableRef,
      isCovered: computed,
      set: action,
      isGlobalMuted: observable,
      isMusicMuted: observable,
      enter: action,
      setGlobalMute: action,
      setBgMMute: action,
    })
  }

  get isCovered(): boolean {
    return this.hush.isCovered
  }

  /** The music of the room before goes on until this one has its own. */
  enter(room: object): void {
    const voices = VoicePlayerManagerMulti.instance
    voices.stop()
    this.stopListening()
    this.stopListening = reaction(
      () => voices.currentState === 'playing',
      () => this.mix(),
    )
    this.room = room
    this.isGlobalMuted = storedGameSettings.getGameIsMuted()
    this.isMusicMuted = storedGameSettings.getGameBgMusicMuted()
    this.set({ isCovered: false, isTalking: false })
  }

  leave(room: object): void {
    if (room !== this.room) return
    this.room = undefined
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
    for (let shown = ''; this.filmUrl && shown !== this.filmUrl; ) {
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
    const wasCovered = this.hush.isCovered
    this.hush = { ...this.hush, ...change }
    this.mix()
    if (this.hush.isTalking && change.isTalking) VoicePlayerManagerMulti.instance.stop()
    if (this.hush.isCovered !== wasCovered) this.holdOrGoOn()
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
    this.plot?.setVolume(isQuiet ? 0 : 1)
    videoPlayerManager.setVolume(isGlobalMuted || hush.isTalking || madeFilm ? 0 : 1)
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

  private holdOrGoOn(): void {
    const voices = VoicePlayerManagerMulti.instance
    if (this.hush.isCovered) {
      void this.music?.pause()
      void this.plot?.pause()
      videoPlayerManager.pauseVideo()
      this.madeFilm?.pause()
      voices.hold()
      return
    }
    void this.music?.resume()
    if (this.plot?.status === 'paused') void this.plot.resume()
    if (this.filmUrl) videoPlayerManager.playVideo()
    void this.madeFilm?.play()
    voices.release()
  }
}

export const gameSound = new GameSound()
