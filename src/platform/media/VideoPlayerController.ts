import type { LifecycleState } from '../lifecycle/appLifecycle'
import { onNextUserGesture } from './onNextUserGesture'
import { playWithVolume, setPlayerVolume } from './playerVolume'

/** Between two pieces of a film, in milliseconds. */
const stallTimeout = 10_000

/** Its host neither sends it nor says no: the next film must not wait for it. */
export class VideoStalledError extends Error {}

/** A film that fills its place, without controls, again and again. Put its `element` where it is to be seen. */
export class VideoPlayerController {
  readonly element = document.createElement('video')
  private volume = 1
  /** It has begun without its sound, which comes with the next touch. */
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

  /** Resolves when the first picture is there; rejects with `FilmStalled` when it doesn't come. */
  async setSource(url: string): Promise<void> {
    const { element } = this
    let patience: ReturnType<typeof setTimeout> | undefined
    try {
      await new Promise<void>((resolve, reject) => {
        element.onloadeddata = () => resolve()
        element.onerror = () => reject(element.error ?? new Error(`${url} can't be played`))
        const wait = () => {
          clearTimeout(patience)
          patience = setTimeout(() => reject(new VideoStalledError(`${url} doesn't come`)), stallTimeout)
        }
        // It comes slowly, but it comes.
        element.onprogress = wait
        wait()
        element.src = url
        element.load()
      })
    } finally {
      element.onprogress = null
      clearTimeout(patience)
    }
  }

  /** Tells, once a source is set, when the film has come to a halt because the rest of it doesn't come. */
  onStalled(tell: () => void): void {
    const { element } = this
    const wait = () => {
      clearTimeout(this.stallTimer)
      // A film that plays still has something to show.
      if (element.readyState < HTMLMediaElement.HAVE_FUTURE_DATA)
        this.stallTimer = setTimeout(tell, stallTimeout)
    }
    element.onwaiting = element.onprogress = element.oncanplay = wait
    element.onerror = tell
  }

  async play(): Promise<void> {
    const { element } = this
    try {
      await (this.isMutedUntilTap ? element.play() : playWithVolume(this.volume, element))
    } catch (error) {
      const { name } = error as DOMException
      if (name === 'AbortError') return // paused or switched meanwhile
      if (name !== 'NotAllowedError') throw error
      // Without sound it may start at once.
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
      this.play().catch((error) => console.debug('The film does not go on:', error))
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
