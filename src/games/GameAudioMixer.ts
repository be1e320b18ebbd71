import { action, makeObservable, observable, reaction } from 'mobx'
import { retryOnReconnect } from '../core/retryOnReconnect'
import { AudioPlayerManager } from '../platform/media/AudioPlayerManager'
import type { LoopingVideoPlayer } from '../platform/media/LoopingVideoPlayer'
import { gameBackgroundVideo } from '../platform/media/VideoPlayerManager'
import { storedGameData } from '../user/storedGameData'
import { VoicePlayerManagerMulti } from '../voice/VoicePlayerManagerMulti'

export interface AudioInterruptions {
  /** Another page covers the game, or the app is in the background. */
  isHidden: boolean
  /** The user is talking, or editing what was recognized. */
  isUserTalking: boolean
}

/** Volume of the music while a voice is playing or the user is talking. */
const duckedVolume = 0.3
/** Volume change per step of a fade, and the time between two steps in ms. */
const [fadeVolumeStep, fadeInterval] = [0.1, 40]

/** Mixes the audio of a game: music, sound effects, voices and videos, whose volumes depend on each other. */
export class GameAudioMixer {
  isGlobalMuted = false
  isMusicMuted = false

  /** The scene that is playing. If several games are open on top of each other, only the visible one has sound. */
  private activeScene: object | undefined
  private interruptions: AudioInterruptions = { isHidden: false, isUserTalking: false }
  private musicPlayer: AudioPlayerManager | undefined
  private musicUrl = ''
  private fadeTimer: ReturnType<typeof setInterval> | undefined
  private soundEffectPlayer: AudioPlayerManager | undefined
  private backgroundVideoUrl = ''
  private isLoadingVideo = false
  /** Covers the game while it is playing. */
  private generatedVideo: LoopingVideoPlayer | undefined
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

  /** The music of the previous scene continues until this one starts its own. */
  activateScene(scene: object): void {
    const voices = VoicePlayerManagerMulti.instance
    voices.stop()
    this.unsubscribe()
    const disposers = [
      reaction(
        () => voices.currentState === 'playing',
        () => this.updateVolumes(),
      ),
      retryOnReconnect(() => this.interruptions.isHidden || this.resumeAll()),
    ]
    this.unsubscribe = () => {
      for (const dispose of disposers) dispose()
    }
    this.activeScene = scene
    this.generatedVideo = undefined
    this.isGlobalMuted = storedGameData.getGameIsMuted()
    this.isMusicMuted = storedGameData.getGameBgMusicMuted()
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
    gameBackgroundVideo.scheduleDispose()
    VoicePlayerManagerMulti.instance.stop()
    VoicePlayerManagerMulti.instance.setPlayerVolume(1)
  }

  /** Plays music in a loop. Doesn't restart music that is already playing. */
  playMusic(url: string): void {
    if (!url || url === this.musicUrl) return
    this.musicUrl = url
    this.musicPlayer ??= this.createPlayer()
    // Create this player early. Safari only lets it autoplay if it was created soon after the tap that opened the game.
    this.soundEffectPlayer ??= this.createPlayer()
    this.musicPlayer.setLooping(true)
    this.updateVolumes()
    void this.musicPlayer.play(url)
    if (this.interruptions.isHidden) void this.musicPlayer.pause()
  }

  playSoundEffect(url: string): void {
    if (!url || this.interruptions.isHidden) return
    this.soundEffectPlayer ??= this.createPlayer()
    this.updateVolumes()
    void this.soundEffectPlayer.play(url)
  }

  /** An empty URL stops the video. */
  async playBackgroundVideo(url: string): Promise<void> {
    this.backgroundVideoUrl = url
    if (this.isLoadingVideo) return
    this.isLoadingVideo = true
    let loadedUrl = ''
    const hasVideoToLoad = () =>
      this.backgroundVideoUrl && !this.interruptions.isHidden && loadedUrl !== this.backgroundVideoUrl
    // Another video may be requested while one is loading.
    while (hasVideoToLoad()) {
      loadedUrl = this.backgroundVideoUrl
      await gameBackgroundVideo.changeVideoSource(loadedUrl)
    }
    this.isLoadingVideo = false
    this.updateVolumes()
    if (!this.backgroundVideoUrl || this.interruptions.isHidden) gameBackgroundVideo.pauseVideo()
  }

  /** Mutes all other audio while a video is set. */
  setGeneratedVideo(video: LoopingVideoPlayer | undefined): void {
    this.generatedVideo = video
    this.updateVolumes()
  }

  /** Pauses all audio while the game is hidden. While the user is talking, holds back voices and lowers the music. */
  setInterruptions(change: Partial<AudioInterruptions>): void {
    const previous = this.interruptions
    this.interruptions = { ...previous, ...change }
    const { isHidden, isUserTalking } = this.interruptions
    this.updateVolumes()
    const voices = VoicePlayerManagerMulti.instance
    if (isUserTalking && !previous.isUserTalking) voices.stop()
    if (isHidden || isUserTalking) voices.suspend()
    else if (previous.isHidden || previous.isUserTalking) voices.resumeAfterSuspend()
    if (isHidden === previous.isHidden) return
    if (isHidden) this.pauseAll()
    else this.resumeAll()
  }

  setGlobalMute(isMuted: boolean): void {
    this.isGlobalMuted = isMuted
    storedGameData.setGameIsMuted(isMuted)
    const voices = VoicePlayerManagerMulti.instance
    if (isMuted) voices.pause()
    else voices.resume()
    this.updateVolumes()
  }

  setBgMMute(isMuted: boolean): void {
    this.isMusicMuted = isMuted
    storedGameData.setGameBgMusicMuted(isMuted)
    this.updateVolumes()
  }

  private updateVolumes(): void {
    const { interruptions, isGlobalMuted, isMusicMuted, generatedVideo } = this
    const voices = VoicePlayerManagerMulti.instance
    const isSoundtrackMuted = isGlobalMuted || isMusicMuted || !!generatedVideo
    const isDucked = interruptions.isUserTalking || voices.currentState === 'playing'
    const audibleVolume = isDucked ? duckedVolume : 1
    this.fadeMusic(isSoundtrackMuted ? 0 : audibleVolume)
    this.soundEffectPlayer?.setVolume(isSoundtrackMuted || interruptions.isUserTalking ? 0 : 1)
    // A video that was still loading when the game was covered starts playing before it can be paused.
    const isVideoMuted =
      isGlobalMuted || interruptions.isUserTalking || interruptions.isHidden || !!generatedVideo
    gameBackgroundVideo.setVolume(isVideoMuted ? 0 : 1)
    generatedVideo?.setVolume(isGlobalMuted ? 0 : 1)
    voices.setPlayerVolume(generatedVideo ? 0 : 1)
  }

  /** Fades the music to this volume, or mutes it immediately. */
  private fadeMusic(volume: number): void {
    clearInterval(this.fadeTimer)
    const { musicPlayer } = this
    if (!musicPlayer) return
    if (volume === 0 || musicPlayer.status !== 'playing') {
      musicPlayer.setVolume(volume)
      return
    }
    this.fadeTimer = setInterval(() => {
      const difference = volume - musicPlayer.volume
      musicPlayer.setVolume(
        musicPlayer.volume + Math.sign(difference) * Math.min(fadeVolumeStep, Math.abs(difference)),
      )
      if (musicPlayer.volume === volume) clearInterval(this.fadeTimer)
    }, fadeInterval)
  }

  private pauseAll(): void {
    void this.musicPlayer?.pause()
    void this.soundEffectPlayer?.pause()
    gameBackgroundVideo.pauseVideo()
  }

  /** Also retries music and videos that failed to load. */
  private resumeAll(): void {
    if (this.musicPlayer?.status === 'error') void this.musicPlayer.play(this.musicUrl)
    else void this.musicPlayer?.resume()
    if (this.soundEffectPlayer?.status === 'paused') void this.soundEffectPlayer.resume()
    if (this.backgroundVideoUrl) void this.playBackgroundVideo(this.backgroundVideoUrl)
  }
}

export const gameAudioMixer = new GameAudioMixer()
