import { action, makeObservable, observable, reaction } from 'mobx'
import { onReconnect } from '../core/onReconnect'
import { AudioPlayerManager } from '../platform/media/AudioPlayerManager'
import type { VideoPlayerController } from '../platform/media/VideoPlayerController'
import { videoPlayerManager } from '../platform/media/VideoPlayerManager'
import { storedGameSettings } from '../user/storedGameSettings'
import { VoicePlayerManagerMulti } from '../voice/VoicePlayerManagerMulti'

export interface AudioInterruptions {
  /** Something lies over the room, or the app is in the background. */
  isHidden: boolean
  /** The user talks to the phone. */
  isUserTalking: boolean
}

/** The music beneath a voice. */
const duckedVolume = 0.3
/** So much louder or softer in each of its steps. */
const [fadeVolumeStep, fadeInterval] = [0.1, 40]

/**
 * All that is heard in a game: its music, the sounds of the plot, voices, and films. Whoever changes something here
 * changes it for all of them together.
 */
export class GameSound {
  isGlobalMuted = false
  isMusicMuted = false

  /** Whose sounds these are. Of games above each other, the one in sight has them. */
  private activeScene: object | undefined
  private interruptions: AudioInterruptions = { isHidden: false, isUserTalking: false }
  private musicPlayer: AudioPlayerManager | undefined
  private musicUrl = ''
  private fadeTimer: ReturnType<typeof setInterval> | undefined
  private soundEffectPlayer: AudioPlayerManager | undefined
  /** Behind the story. */
  private backgroundVideoUrl = ''
  private isLoadingVideo = false
  /** Made for the story, over all else. */
  private generatedVideo: VideoPlayerController | undefined
  private unsubscribe = () => {}

  constructor(private readonly createPlayer = () => new AudioPlayerManager()) {
    makeObservable(this, {
      isGlobalMuted: observable,
      isMusicMuted: observable,
      activateScene: action,
      setGlobalMute: action,
      setBgMMute: action,
    })
  }

  isActiveScene(scene: object): boolean {
    return scene === this.activeScene
  }

  /** The music of the scene before goes on until this one has its own. */
  activateScene(scene: object): void {
    const voices = VoicePlayerManagerMulti.instance
    voices.stop()
    this.unsubscribe()
    const endings = [
      reaction(
        () => voices.currentState === 'playing',
        () => this.updateVolumes(),
      ),
      onReconnect(() => this.interruptions.isHidden || this.resumeAll()),
    ]
    this.unsubscribe = () => {
      for (const end of endings) end()
    }
    this.activeScene = scene
    this.generatedVideo = undefined
    this.isGlobalMuted = storedGameSettings.getGameIsMuted()
    this.isMusicMuted = storedGameSettings.getGameBgMusicMuted()
    this.setInterruptions({ isHidden: false, isUserTalking: false })
  }

  deactivateScene(scene: object): void {
    if (scene !== this.activeScene) return
    this.activeScene = undefined
    this.unsubscribe()
    clearInterval(this.fadeTimer)
    this.musicPlayer?.dispose()
    this.soundEffectPlayer?.dispose()
    this.musicPlayer = undefined
    this.soundEffectPlayer = undefined
    this.musicUrl = ''
    this.backgroundVideoUrl = ''
    this.generatedVideo = undefined
    videoPlayerManager.scheduleDispose()
    VoicePlayerManagerMulti.instance.stop()
    VoicePlayerManagerMulti.instance.setPlayerVolume(1)
  }

  /** Again and again. What plays already goes on. */
  playMusic(url: string): void {
    if (!url || url === this.musicUrl) return
    this.musicUrl = url
    this.musicPlayer ??= this.createPlayer()
    // Safari lets it sound by itself only if it was made soon after the tap that opened the game.
    this.soundEffectPlayer ??= this.createPlayer()
    this.musicPlayer.setLooping(true)
    this.updateVolumes()
    void this.musicPlayer.play(url)
    if (this.interruptions.isHidden) void this.musicPlayer.pause()
  }

  /** Once. */
  playSoundEffect(url: string): void {
    if (!url || this.interruptions.isHidden) return
    this.soundEffectPlayer ??= this.createPlayer()
    this.updateVolumes()
    void this.soundEffectPlayer.play(url)
  }

  /** Empty for none. */
  async playBackgroundVideo(url: string): Promise<void> {
    this.backgroundVideoUrl = url
    if (this.isLoadingVideo) return
    this.isLoadingVideo = true
    for (
      let shown = '';
      this.backgroundVideoUrl && !this.interruptions.isHidden && shown !== this.backgroundVideoUrl;
    ) {
      shown = this.backgroundVideoUrl
      await videoPlayerManager.changeVideoSource(shown)
    }
    this.isLoadingVideo = false
    this.updateVolumes()
    if (!this.backgroundVideoUrl || this.interruptions.isHidden) videoPlayerManager.pauseVideo()
  }

  /** While it plays, the rest is silent. */
  setGeneratedVideo(film: VideoPlayerController | undefined): void {
    this.generatedVideo = film
    this.updateVolumes()
  }

  setInterruptions(change: Partial<AudioInterruptions>): void {
    const before = this.interruptions
    this.interruptions = { ...before, ...change }
    const { isHidden, isUserTalking } = this.interruptions
    this.updateVolumes()
    const voices = VoicePlayerManagerMulti.instance
    if (isUserTalking && !before.isUserTalking) voices.stop()
    if (isHidden || isUserTalking) voices.suspend()
    else if (before.isHidden || before.isUserTalking) voices.resumeAfterSuspend()
    if (isHidden === before.isHidden) return
    if (isHidden) this.pauseAll()
    else this.resumeAll()
  }

  setGlobalMute(isMuted: boolean): void {
    this.isGlobalMuted = isMuted
    storedGameSettings.setGameIsMuted(isMuted)
    const voices = VoicePlayerManagerMulti.instance
    if (isMuted) voices.pause()
    else voices.resume()
    this.updateVolumes()
  }

  setBgMMute(isMuted: boolean): void {
    this.isMusicMuted = isMuted
    storedGameSettings.setGameBgMusicMuted(isMuted)
    this.updateVolumes()
  }

  private updateVolumes(): void {
    const { interruptions, isGlobalMuted, isMusicMuted, generatedVideo } = this
    const voices = VoicePlayerManagerMulti.instance
    const isQuiet = isGlobalMuted || isMusicMuted || !!generatedVideo
    const isBeneath = interruptions.isUserTalking || voices.currentState === 'playing'
    this.fadeMusic(isQuiet ? 0 : isBeneath ? duckedVolume : 1)
    this.soundEffectPlayer?.setVolume(isQuiet || interruptions.isUserTalking ? 0 : 1)
    // A film that was on its way when the room was covered begins before it can be held.
    const isFilmQuiet =
      isGlobalMuted || interruptions.isUserTalking || interruptions.isHidden || !!generatedVideo
    videoPlayerManager.setVolume(isFilmQuiet ? 0 : 1)
    generatedVideo?.setVolume(isGlobalMuted ? 0 : 1)
    voices.setPlayerVolume(generatedVideo ? 0 : 1)
  }

  /** Silence comes at once. */
  private fadeMusic(volume: number): void {
    clearInterval(this.fadeTimer)
    const { musicPlayer } = this
    if (!musicPlayer) return
    if (volume === 0 || musicPlayer.status !== 'playing') {
      musicPlayer.setVolume(volume)
      return
    }
    this.fadeTimer = setInterval(() => {
      const way = volume - musicPlayer.volume
      musicPlayer.setVolume(musicPlayer.volume + Math.sign(way) * Math.min(fadeVolumeStep, Math.abs(way)))
      if (musicPlayer.volume === volume) clearInterval(this.fadeTimer)
    }, fadeInterval)
  }

  private pauseAll(): void {
    void this.musicPlayer?.pause()
    void this.soundEffectPlayer?.pause()
    videoPlayerManager.pauseVideo()
  }

  /** Also with what couldn't be had until now. */
  private resumeAll(): void {
    if (this.musicPlayer?.status === 'error') void this.musicPlayer.play(this.musicUrl)
    else void this.musicPlayer?.resume()
    if (this.soundEffectPlayer?.status === 'paused') void this.soundEffectPlayer.resume()
    if (this.backgroundVideoUrl) void this.playBackgroundVideo(this.backgroundVideoUrl)
  }
}

export const gameSound = new GameSound()
