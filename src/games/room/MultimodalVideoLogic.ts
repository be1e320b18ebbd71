import { makeObservable, observableRef, runInAction } from 'mobx'
import { isVideo } from '../../core/format/isVideo'
import { fileCache } from '../../platform/files/FileCache'
import { VideoPlayerController } from '../../platform/media/VideoPlayerController'
import { withTimeout } from '../../platform/withTimeout'

export interface GeneratedMedia {
  url: string
  video?: VideoPlayerController
  /** The story goes on before this picture. */
  isSetAsBackground?: boolean
}

interface MediaCallbacks {
  /** It stays behind the story. */
  onBackgroundImage: (url: string) => void
  onVideoChange: (film: VideoPlayerController | undefined) => void
}

/** So long the last picture of a film can still be seen. */
export const fadeOutMs = 1500
const imageDisplayMs = 3500
/** The picture has come up by then, and hides that what lies behind it changes. */
const backgroundSwitchDelay = 1800
/** A film that stands still for so long is over. */
const stallTimeout = 10_000

/** Pictures and films that were made for the story. They fill the room, one after another. */
export class MultimodalVideoLogic {
  current: GeneratedMedia | undefined
  private queue: GeneratedMedia[] = []
  private timers: ReturnType<typeof setTimeout>[] = []
  private isPaused = false

  constructor(
    private readonly callbacks: MediaCallbacks,
    private readonly createVideo = () => new VideoPlayerController(),
  ) {
    makeObservable(this, { current: observableRef })
  }

  enqueue(urls: readonly string[]): void {
    for (const url of urls) if (url) this.queue.push({ url })
    if (this.current) this.preloadNext()
    else this.showNext()
  }

  /** The user wants to go on with the story, and has seen enough of all of them. */
  close(): void {
    if (this.current) this.setAsBackground(this.current)
    for (const { video } of this.queue) video?.dispose()
    this.queue = []
    this.showNext()
  }

  /** While nobody can see it, all waits. */
  setPaused(isHeld: boolean): void {
    if (isHeld === this.isPaused) return
    this.isPaused = isHeld
    this.stopTimers()
    if (isHeld) this.current?.video?.pause()
    else if (this.current) this.startItem(this.current)
    else this.showNext()
  }

  private showNext(): void {
    this.stopTimers()
    const ended = this.current?.video
    ended?.pause()
    if (ended) setTimeout(() => ended.dispose(), fadeOutMs)
    const item = this.isPaused ? undefined : this.queue.shift()
    if (item && isVideo(item.url)) item.video ??= this.loadVideo(item.url)
    runInAction(() => {
      this.current = item
    })
    this.callbacks.onVideoChange(item?.video)
    if (item) this.startItem(item)
    this.preloadNext()
  }

  private startItem(item: GeneratedMedia): void {
    if (item.video) void this.playVideo(item.video)
    else void this.showImage(item)
  }

  private async showImage(item: GeneratedMedia): Promise<void> {
    await withTimeout(stallTimeout, fileCache.preload(item.url))
    if (this.current !== item || this.isPaused) return
    this.stopTimers()
    this.timers = [
      setTimeout(() => this.setAsBackground(item), backgroundSwitchDelay),
      setTimeout(() => this.showNext(), imageDisplayMs),
    ]
  }

  private setAsBackground(item: GeneratedMedia): void {
    if (item.video || item.isSetAsBackground) return
    item.isSetAsBackground = true
    this.callbacks.onBackgroundImage(item.url)
  }

  /** Whatever becomes of it, the next one follows. */
  private async playVideo(film: VideoPlayerController): Promise<void> {
    this.startStallTimer()
    if (film.element.error) return this.showNext()
    await film.play().catch(() => this.current?.video === film && this.showNext())
  }

  private startStallTimer(): void {
    this.stopTimers()
    if (!this.isPaused) this.timers = [setTimeout(() => this.showNext(), stallTimeout)]
  }

  private stopTimers(): void {
    for (const timer of this.timers) clearTimeout(timer)
    this.timers = []
  }

  private preloadNext(): void {
    const next = this.queue[0]
    if (next && isVideo(next.url)) next.video ??= this.loadVideo(next.url)
  }

  private loadVideo(url: string): VideoPlayerController {
    const film = this.createVideo()
    const { element } = film
    const on = (event: string, act: () => void) =>
      element.addEventListener(event, () => this.current?.video === film && act())
    on('ended', () => this.showNext())
    on('error', () => this.showNext())
    on('waiting', () => this.startStallTimer())
    on('playing', () => this.stopTimers())
    element.loop = false
    element.src = url
    return film
  }
}
