import type { LifecycleState } from '../lifecycle/appLifecycle'
import { onNextUserGesture } from './onNextUserGesture'
import { playWithVolume, setPlayerVolume } from './playerVolume'

/** Longest time without new data, in ms, before a video counts as stalled. */
const stallTimeout = 10_000

/** The host sends neither the video nor an error. The next video must not wait for this one. */
export class VideoStalledError extends Error {}

/** Loops a video without controls that fills its container. Add `element` to the page to show it. */
export class LoopingVideoPlayer {
  readonly element = document.createElement('video')
  private volume = 1
  /** True if the browser only allowed autoplay without sound. The next user gesture unmutes the video. */
  private isMutedUntilTap = false
  private cancelUnmuteOnTap = () => {}
  private stallTimer: ReturnType<typeof setTimeout> | undefined
  private wasPlaying = false

  constructor() {
    const { element } = this
    element.loop = true
    element.playsInline = true
    element.preload = 'auto'
    element.disablePictureInPicture = true
    Object.assign(element.style, { display: 'block', width: '100%', height: '100%', objectFit: 'cover' })
  }

  get isInitialized(): boolean {
    return this.element.readyState >= HTMLMediaElement.HAVE_METADATA && !this.element.error
  }

  /** Resolves once the first frame has loaded. Rejects with `VideoStalledError` if no data arrives. */
  async setSource(url: string): Promise<void> {
    const { element } = this
    let loadTimer: ReturnType<typeof setTimeout> | undefined
    try {
      await new Promise<void>((resolve, reject) => {
        element.onloadeddata = () => resolve()
        element.onerror = () => reject(element.error ?? new Error(`${url} can't be played`))
        const restartTimer = () => {
          clearTimeout(loadTimer)
          loadTimer = setTimeout(() => reject(new VideoStalledError(`${url} has stalled`)), stallTimeout)
        }
        // A slow download isn't a stalled one.
        element.onprogress = restartTimer
        restartTimer()
        element.src = url
        element.load()
      })
    } finally {
      element.onprogress = null
      clearTimeout(loadTimer)
    }
  }

  /** Calls back when playback fails, or halts because no more data arrives. Call this after `setSource`. */
  onStalled(callback: () => void): void {
    const { element } = this
    const restartTimer = () => {
      clearTimeout(this.stallTimer)
      // Playback goes on as long as there is buffered data.
      if (element.readyState < HTMLMediaElement.HAVE_FUTURE_DATA)
        this.stallTimer = setTimeout(callback, stallTimeout)
    }
    element.onwaiting = element.onprogress = element.oncanplay = restartTimer
    element.onerror = callback
  }

  async play(): Promise<void> {
    const { element } = this
    try {
      await (this.isMutedUntilTap ? element.play() : playWithVolume(this.volume, element))
    } catch (error) {
      const { name } = error as DOMException
      if (name === 'AbortError') return // paused, or another source was set
      if (name !== 'NotAllowedError') throw error
      // Autoplay policies allow muted videos.
      this.isMutedUntilTap = true
      element.muted = true
      this.cancelUnmuteOnTap = onNextUserGesture(() => {
        this.isMutedUntilTap = false
        if (!element.paused) this.play().catch(() => {})
      })
      await element.play()
    }
  }

  pause(): void {
    this.element.pause()
  }

  setVolume(volume: number): void {
    this.volume = volume
    if (!this.isMutedUntilTap) setPlayerVolume(this.element, volume)
  }

  setAppLifecycleState(state: LifecycleState): void {
    if (state === 'paused') {
      this.wasPlaying = !this.element.paused
      this.pause()
    } else if (this.wasPlaying) {
      this.wasPlaying = false
      this.play().catch((error) => console.debug('The video could not be resumed:', error))
    }
  }

  dispose(): void {
    this.cancelUnmuteOnTap()
    this.pause()
    clearTimeout(this.stallTimer)
    this.element.onwaiting = this.element.onprogress = this.element.oncanplay = this.element.onerror = null
    this.element.removeAttribute('src')
    this.element.load()
    this.element.remove()
  }
}
