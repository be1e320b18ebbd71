import { makeObservable, observable, runInAction } from 'mobx'
import { retryOnReconnect } from '../../core/retryOnReconnect'
import { LoopingVideoPlayer } from '../../platform/media/LoopingVideoPlayer'

/** Plays a video once. A tap pauses and resumes it. Two pages can share its video element. */
export class VideoPlayerControllerX {
  initialized = false
  playing = false
  player: LoopingVideoPlayer | undefined
  private isDisposed = false
  private stopWaiting = () => {}

  constructor() {
    makeObservable(this, { initialized: observable, playing: observable })
  }

  /** Resolves when the video is ready to play. If loading fails, retries whenever the network is back. */
  async initPlayer(url: string): Promise<void> {
    if (!url || this.player) return
    const player = new LoopingVideoPlayer()
    const { element } = player
    element.loop = false
    this.player = player
    for (const eventName of ['play', 'pause', 'ended'])
      element.addEventListener(eventName, this.updatePlaying)
    while (!(await tryLoadSource(player, url))) {
      if (this.isDisposed) return
      await new Promise<void>((resolve) => {
        this.stopWaiting = retryOnReconnect(resolve)
      })
      this.stopWaiting()
    }
    if (this.isDisposed) return
    runInAction(() => {
      this.initialized = true
    })
  }

  playPause(): void {
    if (this.playing) this.player?.pause()
    else this.play()
  }

  play(): void {
    if (!this.initialized) return
    this.player?.play().catch((error) => console.debug('The video can’t be started:', error))
  }

  /** Pauses the video if it is in this container, but not if another page has borrowed it. */
  pauseIn(container: HTMLElement): void {
    if (container.contains(this.player?.element ?? null)) this.player?.pause()
  }

  /** Moves the video into this container. Returns a function that moves it back to the previous one. */
  attachTo(container: HTMLElement): () => void {
    const element = this.player?.element
    if (!element) return () => {}
    const previousContainer = element.parentElement
    this.moveTo(element, container)
    return () => {
      if (previousContainer && !this.isDisposed) this.moveTo(element, previousContainer)
    }
  }

  dispose(): void {
    this.isDisposed = true
    this.stopWaiting()
    this.player?.dispose()
  }

  /** Resumes the video if it was playing, because browsers pause a video that is moved in the DOM. */
  private moveTo(element: HTMLVideoElement, container: HTMLElement): void {
    const wasPlaying = !element.paused && !element.ended
    container.append(element)
    if (wasPlaying) void this.player?.play().catch(() => {})
  }

  private readonly updatePlaying = () => {
    const { element } = this.player!
    runInAction(() => {
      this.playing = !element.paused && !element.ended
    })
  }
}

const tryLoadSource = (player: LoopingVideoPlayer, url: string): Promise<boolean> =>
  player.setSource(url).then(
    () => true,
    (error) => {
      console.debug('The video can’t be loaded:', error)
      return false
    },
  )
