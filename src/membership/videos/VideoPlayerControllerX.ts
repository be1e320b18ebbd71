import { makeObservable, observable, runInAction } from 'mobx'
import { onReconnect } from '../../core/onReconnect'
import { VideoPlayerController } from '../../platform/media/VideoPlayerController'

/** One film that is played once, and paused and resumed by a tap. Two pages may show it in turn. */
export class VideoPlayerControllerX {
  initialized = false
  playing = false
  player: VideoPlayerController | undefined
  private isDisposed = false
  private stopWaiting = () => {}

  constructor() {
    makeObservable(this, { initialized: observable, playing: observable })
  }

  /** Resolves once it can be played, be it when the network is back. Until then its cover stays in sight. */
  async initPlayer(url: string): Promise<void> {
    if (!url || this.player) return
    const player = new VideoPlayerController()
    const { element } = player
    element.loop = false
    this.player = player
    for (const change of ['play', 'pause', 'ended']) element.addEventListener(change, this.updatePlaying)
    while (!(await tryLoadSource(player, url))) {
      if (this.isDisposed) return
      await new Promise<void>((resolve) => {
        this.stopWaiting = onReconnect(resolve)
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
    this.player?.play().catch((error) => console.debug('The film does not start:', error))
  }

  /** Something covers this place. A film that was lent to another one plays on. */
  pauseIn(place: HTMLElement): void {
    if (place.contains(this.player?.element ?? null)) this.player?.pause()
  }

  /** Lends the film to this place. Whoever had it gets it back afterwards, playing as before. */
  attachTo(place: HTMLElement): () => void {
    const element = this.player?.element
    if (!element) return () => {}
    const home = element.parentElement
    this.moveTo(element, place)
    return () => {
      if (home && !this.isDisposed) this.moveTo(element, home)
    }
  }

  dispose(): void {
    this.isDisposed = true
    this.stopWaiting()
    this.player?.dispose()
  }

  /** A browser pauses a film that changes its place. */
  private moveTo(element: HTMLVideoElement, place: HTMLElement): void {
    const wasPlaying = !element.paused && !element.ended
    place.append(element)
    if (wasPlaying) void this.player?.play().catch(() => {})
  }

  private readonly updatePlaying = () => {
    const { element } = this.player!
    runInAction(() => {
      this.playing = !element.paused && !element.ended
    })
  }
}

const tryLoadSource = (player: VideoPlayerController, url: string): Promise<boolean> =>
  player.setSource(url).then(
    () => true,
    (error) => {
      console.debug('The film can’t be played:', error)
      return false
    },
  )
