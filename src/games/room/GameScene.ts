import { makeObservable, observable, runInAction, when } from 'mobx'
import { DeviceUtil } from '../../core/DeviceUtil'
import { isVideo } from '../../core/format/isVideo'
import type { ChapterInfo } from '../../model/game/GameMessageModel'
import { fileCache } from '../../platform/files/FileCache'
import { gameSound } from '../GameSound'
import { MultimodalVideoLogic } from './MultimodalVideoLogic'

/** What is seen and heard behind a story: a picture or a film, and music. */
export class GameScene {
  /** The address of the picture; also there while a film lies over it. */
  background: string
  hasFilm = false
  readonly media = new MultimodalVideoLogic({
    onPicture: (url) => {
      if (this.chapterOf.get(url) === this.chapter) void this.show(url)
    },
    onFilm: (film) => gameSound.setMadeFilm(film),
  })

  private isClosed = false
  private wanted = ''
  /** Counts them, so that a picture that had to wait doesn't change the scene of the next one. */
  private chapter = 0
  private readonly chapterOf = new Map<string, number>()
  private readonly endings: (() => void)[] = []

  /** `still` is the game's own picture, where a film can't be played. */
  constructor(public still = '') {
    this.background = still
    makeObservable(this, { background: observable, hasFilm: observable })
  }

  close(): void {
    this.isClosed = true
    for (const end of this.endings) end()
    this.media.close()
  }

  turnTo({ bgm = '', background = '' }: ChapterInfo = {}): void {
    this.chapter++
    gameSound.playMusic(bgm)
    void this.show(background)
  }

  /** What was made for the story fills the room. */
  showMade(url: string): void {
    this.chapterOf.set(url, this.chapter)
    // Nobody sees it, but everybody would hear it.
    const show = () => this.media.show([url])
    if (gameSound.isCovered) this.endings.push(when(() => !gameSound.isCovered, show))
    else show()
  }

  /** A picture or a film. It changes when the new one is here, unless another has been wanted meanwhile. */
  async show(url = '', isFilm = isVideo(url)): Promise<void> {
    if (!url || url === this.wanted) return
    this.wanted = url
    if (isFilm && !DeviceUtil.isLowRamDevice()) {
      // Until the film is there, and where it can't be played.
      this.set(this.background || this.still, true)
      return gameSound.playFilm(url)
    }
    const picture = isFilm ? this.still : url
    if (picture) await fileCache.preload(picture)
    if (this.isClosed || url !== this.wanted) return
    this.set(picture, false)
    void gameSound.playFilm('')
  }

  /** When nothing else has been wanted. */
  showFirst(url = ''): void {
    if (!this.wanted) void this.show(url)
  }

  private set(background: string, hasFilm: boolean): void {
    runInAction(() => Object.assign(this, { background, hasFilm }))
  }
}
