import { makeObservable, observable, runInAction } from 'mobx'
import { DeviceUtil } from '../../core/DeviceUtil'
import { isNull } from '../../core/format/isNull'
import { isVideo } from '../../core/format/isVideo'
import type { ChapterInfo } from '../../model/game/GameMessageModel'
import { fileCache } from '../../platform/files/FileCache'
import { type AudioInterruptions, gameSound } from '../GameSound'
import { MultimodalVideoLogic } from './MultimodalVideoLogic'

/** What is seen and heard behind a story: a picture or a film, and music. */
export class GameScene {
  /** The address of the picture; also there while a film lies over it. */
  background: string
  hasVideo = false
  /** Changes when the film has to be put into its place again. */
  videoKey = 0
  readonly generatedMedia = new MultimodalVideoLogic({
    onBackgroundImage: (url) => {
      if (this.chapterByUrl.get(url) === this.currentChapter) void this.showBackground(url)
    },
    onVideoChange: (film) => this.isActive && gameSound.setGeneratedVideo(film),
  })

  private isClosed = false
  private requestedUrl = ''
  private musicUrl = ''
  private videoUrl = ''
  /** Counts them, so that a picture that had to wait doesn't change the scene of the next one. */
  private currentChapter = 0
  private readonly chapterByUrl = new Map<string, number>()

  /** `still` is the game's own picture, where a film can't be played. */
  constructor(public fallbackImage = '') {
    this.background = fallbackImage
    makeObservable(this, { background: observable, hasVideo: observable, videoKey: observable })
  }

  private get isActive(): boolean {
    return gameSound.isActiveScene(this)
  }

  open(): void {
    this.isClosed = false
    gameSound.activateScene(this)
  }

  close(): void {
    this.isClosed = true
    this.generatedMedia.close()
  }

  setInterruptions(hush: AudioInterruptions): void {
    if (!hush.isHidden && !this.isActive) this.reactivate()
    if (this.isActive) gameSound.setInterruptions(hush)
    this.generatedMedia.setPaused(hush.isHidden || hush.isUserTalking)
  }

  playMusic(url = ''): void {
    if (isNull(url)) return
    this.musicUrl = url
    if (this.isActive) gameSound.playMusic(url)
  }

  playSoundEffect(url = ''): void {
    if (this.isActive) gameSound.playSoundEffect(url)
  }

  startChapter({ bgm, background }: ChapterInfo = {}): void {
    this.currentChapter++
    this.playMusic(bgm)
    void this.showBackground(background)
  }

  /** What was made for the story fills the room. */
  showGeneratedMedia(url: string): void {
    this.chapterByUrl.set(url, this.currentChapter)
    this.generatedMedia.enqueue([url])
  }

  /** A picture or a film. It changes when the new one is here, unless another has been wanted meanwhile. */
  async showBackground(url = '', isFilm = isVideo(url)): Promise<void> {
    if (isNull(url) || url === this.requestedUrl) return
    this.requestedUrl = url
    if (isFilm && !DeviceUtil.isLowRamDevice()) {
      // Until the film is there, and where it can't be played.
      this.setBackground(this.background || this.fallbackImage, true)
      return this.playVideo(url)
    }
    const picture = isFilm ? this.fallbackImage : url
    if (picture) await fileCache.preload(picture)
    if (this.isClosed || url !== this.requestedUrl) return
    this.setBackground(picture, false)
    void this.playVideo('')
  }

  /** When nothing else has been wanted. */
  showInitialBackground(url = ''): void {
    if (!this.requestedUrl) void this.showBackground(url)
  }

  private async playVideo(url: string): Promise<void> {
    this.videoUrl = url
    if (this.isActive) await gameSound.playBackgroundVideo(url)
  }

  /** Another game lay above this one. */
  private reactivate(): void {
    gameSound.activateScene(this)
    gameSound.playMusic(this.musicUrl)
    gameSound.setGeneratedVideo(this.generatedMedia.current?.video)
    void gameSound.playBackgroundVideo(this.videoUrl)
    runInAction(() => {
      this.videoKey++
    })
  }

  private setBackground(background: string, hasVideo: boolean): void {
    runInAction(() => Object.assign(this, { background, hasVideo }))
  }
}
