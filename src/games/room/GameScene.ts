import { makeObservable, observable, runInAction } from 'mobx'
import { DeviceUtil } from '../../core/DeviceUtil'
import { isNull } from '../../core/format/isNull'
import { isVideo } from '../../core/format/isVideo'
import type { ChapterInfo } from '../../model/game/GameMessageModel'
import { fileCache } from '../../platform/files/FileCache'
import { gameSound, type Hush } from '../GameSound'
import { MultimodalVideoLogic } from './MultimodalVideoLogic'

/** What is seen and heard behind a story: a picture or a film, and music. */
export class GameScene {
  /** The address of the picture; also there while a film lies over it. */
  background: string
  hasFilm = false
  /** Changes when the film has to be put into its place again. */
  filmPlace = 0
  readonly media = new MultimodalVideoLogic({
    onPicture: (url) => {
      if (this.chapterOf.get(url) === this.chapter) void this.show(url)
    },
    onFilm: (film) => this.hasSound && gameSound.setMadeFilm(film),
  })

  private isClosed = false
  private wanted = ''
  private music = ''
  private film = ''
  /** Counts them, so that a picture that had to wait doesn't change the scene of the next one. */
  private chapter = 0
  private readonly chapterOf = new Map<string, number>()

  /** `still` is the game's own picture, where a film can't be played. */
  constructor(public still = '') {
    this.background = still
    makeObservable(this, { background: observable, hasFilm: observable, filmPlace: observable })
  }

  private get hasSound(): boolean {
    return gameSound.belongsTo(this)
  }

  open(): void {
    this.isClosed = false
    gameSound.enter(this)
  }

  close(): void {
    this.isClosed = true
    this.media.close()
  }

  hush(hush: Hush): void {
    if (!hush.isCovered && !this.hasSound) this.takeBack()
    if (this.hasSound) gameSound.set(hush)
    this.media.hold(hush.isCovered || hush.isTalking)
  }

  playMusic(url = ''): void {
    if (isNull(url)) return
    this.music = url
    if (this.hasSound) gameSound.playMusic(url)
  }

  playPlot(url = ''): void {
    if (this.hasSound) gameSound.playPlot(url)
  }

  turnTo({ bgm, background }: ChapterInfo = {}): void {
    this.chapter++
    this.playMusic(bgm)
    void this.show(background)
  }

  /** What was made for the story fills the room. */
  showMade(url: string): void {
    this.chapterOf.set(url, this.chapter)
    this.media.show([url])
  }

  /** A picture or a film. It changes when the new one is here, unless another has been wanted meanwhile. */
  async show(url = '', isFilm = isVideo(url)): Promise<void> {
    if (isNull(url) || url === this.wanted) return
    this.wanted = url
    if (isFilm && !DeviceUtil.isLowRamDevice()) {
      // Until the film is there, and where it can't be played.
      this.set(this.background || this.still, true)
      return this.playFilm(url)
    }
    const picture = isFilm ? this.still : url
    if (picture) await fileCache.preload(picture)
    if (this.isClosed || url !== this.wanted) return
    this.set(picture, false)
    void this.playFilm('')
  }

  /** When nothing else has been wanted. */
  showFirst(url = ''): void {
    if (!this.wanted) void this.show(url)
  }

  private async playFilm(url: string): Promise<void> {
    this.film = url
    if (this.hasSound) await gameSound.playFilm(url)
  }

  /** Another game lay above this one. */
  private takeBack(): void {
    gameSound.enter(this)
    gameSound.playMusic(this.music)
    gameSound.setMadeFilm(this.media.current?.film)
    void gameSound.playFilm(this.film)
    runInAction(() => {
      this.filmPlace++
    })
  }

  private set(background: string, hasFilm: boolean): void {
    runInAction(() => Object.assign(this, { background, hasFilm }))
  }
}
