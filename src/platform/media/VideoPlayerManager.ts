import { action, makeObservable, observable } from 'mobx'
import type { LifecycleState } from '../lifecycle/appLifecycle'
import { VideoPlayerController, VideoStalledError } from './VideoPlayerController'

/** The one film behind a game. It changes from scene to scene, and its player outlives the game's page. */
export class VideoPlayerManager {
  controller: VideoPlayerController | undefined
  /** Moves with every new controller: whoever shows the film shows another element then. */
  controllerVersion = 0

  private currentUrl: string | undefined
  private isSwitching = false

  constructor(private readonly createController = () => new VideoPlayerController()) {
    makeObservable<this, 'initController'>(this, { controllerVersion: observable, initController: action })
  }

  /** Shows this film. While another one is being made ready, nothing happens. */
  async changeVideoSource(url: string): Promise<void> {
    if (this.isSwitching) return
    this.isSwitching = true
    try {
      const controller = this.initOrCancelDispose()
      if (url === this.currentUrl && controller.isInitialized) return await controller.play()
      this.currentUrl = url
      try {
        controller.pause()
        await this.start(controller, url)
      } catch {
        await this.forceRecreate(url)
      }
    } finally {
      this.isSwitching = false
    }
  }

  initOrCancelDispose(): VideoPlayerController {
    return this.controller ?? this.initController()
  }

  playVideo(): void {
    this.controller?.play().catch((error) => console.debug('The film does not start:', error))
  }

  pauseVideo(): void {
    this.controller?.pause()
  }

  setVolume(volume: number): void {
    this.controller?.setVolume(Math.min(1, Math.max(0, volume)))
  }

  setAppLifecycleState(state: LifecycleState): void {
    this.controller?.setAppLifecycleState(state)
  }

  /** The game's page is gone; the next one goes on with the same player. */
  scheduleDispose(): void {
    this.pauseVideo()
  }

  private initController(): VideoPlayerController {
    this.controller = this.createController()
    this.controllerVersion++
    return this.controller
  }

  private async start(controller: VideoPlayerController, url: string): Promise<void> {
    try {
      await controller.setSource(url)
    } catch (error) {
      if (!(error instanceof VideoStalledError)) throw error
      // Nobody waits for it. When it comes it begins, unless it was paused or another one has taken its place.
      return this.playVideo()
    }
    await controller.play()
  }

  /** A player that has met something it can't play may never recover. */
  private async forceRecreate(url: string): Promise<void> {
    this.controller?.dispose()
    const controller = this.initController()
    try {
      await this.start(controller, url)
    } catch (error) {
      this.currentUrl = undefined
      console.debug(`${url} can't be played:`, error)
    }
  }
}

export const videoPlayerManager = new VideoPlayerManager()
