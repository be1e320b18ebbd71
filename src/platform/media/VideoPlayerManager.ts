import { action, makeObservable, observable } from 'mobx'
import type { LifecycleState } from '../lifecycle/appLifecycle'
import { LoopingVideoPlayer, VideoStalledError } from './LoopingVideoPlayer'

/** The background video of the open game. The player is reused for all scenes and games. */
export class VideoPlayerManager {
  controller: LoopingVideoPlayer | undefined
  /** Incremented with every new controller, so that views show its new video element. */
  controllerVersion = 0

  private currentUrl: string | undefined
  private isSwitching = false

  constructor(private readonly createController = () => new LoopingVideoPlayer()) {
    makeObservable<this, 'initController'>(this, { controllerVersion: observable, initController: action })
  }

  /** Plays this video instead of the current one. Does nothing while another switch is in progress. */
  async changeVideoSource(url: string): Promise<void> {
    if (this.isSwitching) return
    this.isSwitching = true
    try {
      const controller = this.initOrCancelDispose()
      if (url === this.currentUrl && controller.isInitialized) return this.playVideo()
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

  initOrCancelDispose(): LoopingVideoPlayer {
    return this.controller ?? this.initController()
  }

  playVideo(): void {
    this.controller?.play().catch((error) => console.debug('The video could not be started:', error))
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

  /** Called when the game's page closes. Only pauses, because the next game reuses the player. */
  scheduleDispose(): void {
    this.pauseVideo()
  }

  private initController(): LoopingVideoPlayer {
    this.controller = this.createController()
    this.controllerVersion++
    return this.controller
  }

  private async start(controller: LoopingVideoPlayer, url: string): Promise<void> {
    try {
      await controller.setSource(url)
    } catch (error) {
      if (!(error instanceof VideoStalledError)) throw error
      // Don't wait for the video. Playback starts once data arrives, unless it was paused or replaced by then.
      return this.playVideo()
    }
    await controller.play()
  }

  /** Retries with a new player, because a player may never recover from a source that it can't play. */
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

export const gameBackgroundVideo = new VideoPlayerManager()
