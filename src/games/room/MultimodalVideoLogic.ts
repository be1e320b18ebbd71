import { makeObservable, observableRef, runInAction } from 'mobx'
import { isVideo } from '../../core/format/isVideo'
import { fileCache } from '../../platform/files/FileCache'
import { LoopingVideoPlayer } from '../../platform/media/LoopingVideoPlayer'
import { withTimeout } from '../../platform/withTimeout'

export interface GeneratedMedia {
  url: string
  video?: LoopingVideoPlayer
  /** True once the image has become the game's background. */
  isSetAsBackground?: boolean
}

interface MediaCallbacks {
  /** Called when an image should become the game's background. */
  onBackgroundImage: (url: string) => void
  onVideoChange: (video: LoopingVideoPlayer | undefined) => void
}

/** Duration of the fade-out, during which the video element is still needed. */
export const generatedMediaFadeOutMs = 1500
const imageDisplayMs = 3500
/** Time until an image also becomes the background. By then, it has faded in and hides the change. */
const backgroundSwitchDelay = 1800
/** Timeout for loading an image, and for a video that has stalled. */
const stallTimeout = 10_000

/** Shows images and videos that were generated for the story in full screen, one after another. */
export class MultimodalVideoLogic {
  current: GeneratedMedia | undefined
  private queue: GeneratedMedia[] = []
  private timers: ReturnType<typeof setTimeout>[] = []
  private isPaused = false

  constructor(
    private readonly callbacks: MediaCallbacks,
    private readonly createVideo = () => new LoopingVideoPlayer(),
  ) {
    makeObservable(this, { current: observableRef })
  }

  enqueue(urls: readonly string[]): void {
    for (const url of urls) if (url) this.queue.push({ url })
    if (this.current) this.preloadNext()
    else this.showNext()
  }

  /** Closes the current image or video and clears the queue. */
  close(): void {
    if (this.current) this.setAsBackground(this.current)
    for (const { video } of this.queue) video?.dispose()
    this.queue = []
    this.showNext()
  }

  setPaused(isPaused: boolean): void {
    if (isPaused === this.isPaused) return
    this.isPaused = isPaused
    this.stopTimers()
    if (isPaused) this.current?.video?.pause()
    else if (this.current) this.startItem(this.current)
    else this.showNext()
  }

  /** Closes the current item, and shows the next one unless the queue is empty or paused. */
  private showNext(): void {
    this.stopTimers()
    const endedVideo = this.current?.video
    endedVideo?.pause()
    if (endedVideo) setTimeout(() => endedVideo.dispose(), generatedMediaFadeOutMs)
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

  /** Continues with the next item if the video fails or stalls. */
  private async playVideo(video: LoopingVideoPlayer): Promise<void> {
    this.startStallTimer()
    if (video.element.error) return this.showNext()
    await video.play().catch(() => this.current?.video === video && this.showNext())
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

  private loadVideo(url: string): LoopingVideoPlayer {
    const video = this.createVideo()
    const { element } = video
    const addListener = (event: string, handle: () => void) =>
      element.addEventListener(event, () => this.current?.video === video && handle())
    addListener('ended', () => this.showNext())
    addListener('error', () => this.showNext())
    addListener('waiting', () => this.startStallTimer())
    addListener('playing', () => this.stopTimers())
    element.loop = false
    element.src = url
    return video
  }
}
