import { makeObservable, observable, runInAction } from 'mobx'
import { DeviceUtil } from '../../core/DeviceUtil'
import { isNull } from '../../core/format/isNull'
import { isVideo } from '../../core/format/isVideo'
import type { ChapterInfo } from '../../model/game/GameMessageModel'
import { fileCache } from '../../platform/files/FileCache'
import { type AudioInterruptions, gameAudioMixer } from '../GameAudioMixer'
import { MultimodalVideoLogic } from './MultimodalVideoLogic'

/** The background of a game: an image or a video, and the audio. */
export class GameSceneMedia {
  /** URL of the background image, which also stays below a video. */
  background: string
  hasVideo = false
  /** Changes when the video element has to be mounted again. All games share one. */
  videoKey = 0
  readonly generatedMedia = new MultimodalVideoLogic({
    onBackgroundImage: (url) => {
      if (this.chapterByUrl.get(url) === this.currentChapter) void this.showBackground(url)
    },
    onVideoChange: (video) => this.isActive && gameAudioMixer.setGeneratedVideo(video),
  })

  private isClosed = false
  private requestedUrl = ''
  private musicUrl = ''
  private videoUrl = ''
  /** Number of the chapter. A generated image that is shown late must not become the background of the next chapter. */
  private currentChapter = 0
  private readonly chapterByUrl = new Map<string, number>()

  /** `fallbackImage` is the game's own image, shown when a video can't be played. */
  constructor(public fallbackImage = '') {
    this.background = fallbackImage
    makeObservable(this, { background: observable, hasVideo: observable, videoKey: observable })
  }

  private get isActive(): boolean {
    return gameAudioMixer.isActiveScene(this)
  }

  open(): void {
    this.isClosed = false
    gameAudioMixer.activateScene(this)
  }

  close(): void {
    this.isClosed = true
    this.generatedMedia.close()
  }

  setInterruptions(interruptions: AudioInterruptions): void {
    if (!interruptions.isHidden && !this.isActive) this.reactivate()
    if (this.isActive) gameAudioMixer.setInterruptions(interruptions)
    this.generatedMedia.setPaused(interruptions.isHidden || interruptions.isUserTalking)
  }

  playMusic(url = ''): void {
    if (isNull(url)) return
    this.musicUrl = url
    if (this.isActive) gameAudioMixer.playMusic(url)
  }

  playSoundEffect(url = ''): void {
    if (this.isActive) gameAudioMixer.playSoundEffect(url)
  }

  startChapter({ bgm, background }: ChapterInfo = {}): void {
    this.currentChapter++
    this.playMusic(bgm)
    void this.showBackground(background)
  }

  /** Shows an image or video that was generated for the story in full screen. */
  showGeneratedMedia(url: string): void {
    this.chapterByUrl.set(url, this.currentChapter)
    this.generatedMedia.enqueue([url])
  }

  /** Shows an image or video when it has loaded, unless another one was requested in the meantime. */
  async showBackground(url = '', { isVideoUrl = isVideo(url) } = {}): Promise<void> {
    if (isNull(url) || url === this.requestedUrl) return
    this.requestedUrl = url
    if (isVideoUrl && !DeviceUtil.isLowRamDevice()) {
      // The image is visible until the video starts, or if it can't be played.
      this.setBackground(this.background || this.fallbackImage, { hasVideo: true })
      return this.playVideo(url)
    }
    const imageUrl = isVideoUrl ? this.fallbackImage : url
    if (imageUrl) await fileCache.preload(imageUrl)
    if (this.isClosed || url !== this.requestedUrl) return
    this.setBackground(imageUrl, { hasVideo: false })
    void this.playVideo('')
  }

  /** Does nothing if another background was already requested. */
  showInitialBackground(url = ''): void {
    if (!this.requestedUrl) void this.showBackground(url)
  }

  private async playVideo(url: string): Promise<void> {
    this.videoUrl = url
    if (this.isActive) await gameAudioMixer.playBackgroundVideo(url)
  }

  /** Restores audio and video after another game, opened on top of this one, was closed. */
  private reactivate(): void {
    gameAudioMixer.activateScene(this)
    gameAudioMixer.playMusic(this.musicUrl)
    gameAudioMixer.setGeneratedVideo(this.generatedMedia.current?.video)
    void gameAudioMixer.playBackgroundVideo(this.videoUrl)
    runInAction(() => {
      this.videoKey++
    })
  }

  private setBackground(background: string, { hasVideo }: { hasVideo: boolean }): void {
    runInAction(() => Object.assign(this, { background, hasVideo }))
  }
}
