import { makeObservable, observableRef, runInAction } from 'mobx'
import { isVideo } from '../../core/format/isVideo'
import { fileCache } from '../../platform/files/FileCache'
import { VideoPlayerController } from '../../platform/media/VideoPlayerController'
import { within } from '../../platform/within'

export interface MadeItem {
  url: string
  film?: VideoPlayerController
  /** The story goes on before this picture. */
  isBehindStory?: boolean
}

interface Events {
  /** It stays behind the story. */
  onPicture: (url: string) => void
  onFilm: (film: VideoPlayerController | undefined) => void
}

/** So long the last picture of a film can still be seen. */
export const fading = 1500
const pictureTime = 3500
/** The picture has come up by then, and hides that what lies behind it changes. */
const pictureSettled = 1800
/** A film that stands still for so long is over. */
const patience = 10_000

/** Pictures and films that were made for the story. They fill the room, one after another. */
export class MultimodalVideoLogic {
  current: MadeItem | undefined
  private queue: MadeItem[] = []
  private timers: ReturnType<typeof setTimeout>[] = []
  private isHeld = false

  constructor(
    private readonly events: Events,
    private readonly createFilm = () => new VideoPlayerController(),
  ) {
    makeObservable(this, { current: observableRef })
  }

  show(urls: readonly string[]): void {
    for (const url of urls) if (url) this.queue.push({ url })
    if (this.current) this.prepareNext()
    else this.next()
  }

  /** The user wants to go on with the story, and has seen enough of all of them. */
  close(): void {
    if (this.current) this.putBehindStory(this.current)
    for (const { film } of this.queue) film?.dispose()
    this.queue = []
    this.next()
  }

  /** While nobody can see it, all waits. */
  hold(isHeld: boolean): void {
    if (isHeld === this.isHeld) return
    this.isHeld = isHeld
    this.stopTimers()
    if (isHeld) this.current?.film?.pause()
    else if (this.current) this.begin(this.current)
    else this.next()
  }

  private next(): void {
    this.stopTimers()
    const ended = this.current?.film
    ended?.pause()
    if (ended) setTimeout(() => ended.dispose(), fading)
    const item = this.isHeld ? undefined : this.queue.shift()
    if (item && isVideo(item.url)) item.film ??= this.load(item.url)
    runInAction(() => {
      this.current = item
    })
    this.events.onFilm(item?.film)
    if (item) this.begin(item)
    this.prepareNext()
  }

  private begin(item: MadeItem): void {
    if (item.film) void this.play(item.film)
    else void this.showPicture(item)
  }

  private async showPicture(item: MadeItem): Promise<void> {
    await within(patience, fileCache.preload(item.url))
    if (this.current !== item || this.isHeld) return
    this.stopTimers()
    this.timers = [
      setTimeout(() => this.putBehindStory(item), pictureSettled),
      setTimeout(() => this.next(), pictureTime),
    ]
  }

  private putBehindStory(item: MadeItem): void {
    if (item.film || item.isBehindStory) return
    item.isBehindStory = true
    this.events.onPicture(item.url)
  }

  /** Whatever becomes of it, the next one follows. */
  private async play(film: VideoPlayerController): Promise<void> {
    this.wait()
    if (film.element.error) return this.next()
    await film.play().catch(() => this.current?.film === film && this.next())
  }

  private wait(): void {
    this.stopTimers()
    if (!this.isHeld) this.timers = [setTimeout(() => this.next(), patience)]
  }

  private stopTimers(): void {
    for (const timer of this.timers) clearTimeout(timer)
    this.timers = []
  }

  private prepareNext(): void {
    const next = this.queue[0]
    if (next && isVideo(next.url)) next.film ??= this.load(next.url)
  }

  private load(url: string): VideoPlayerController {
    const film = this.createFilm()
    const { element } = film
    const on = (event: string, act: () => void) =>
      element.addEventListener(event, () => this.current?.film === film && act())
    on('ended', () => this.next())
    on('error', () => this.next())
    on('waiting', () => this.wait())
    on('playing', () => this.stopTimers())
    element.loop = false
    element.src = url
    return film
  }
}
