import type { LifecycleState } from '../lifecycle/appLifecycle'
import { playAt, setLoudness } from './loudness'
import { onNextTap } from './onNextTap'

/** Between two pieces of a film, in milliseconds. */
const longestWait = 10_000

/** Its host neither sends it nor says no: the next film must not wait for it. */
export class FilmStalled extends Error {}

/** A film that fills its place, without controls, again and again. Put its `element` where it is to be seen. */
export class VideoPlayerController {
  readonly element = document.createElement('video')
  private volume = 1
  /** It has begun without its sound, which comes with the next touch. */
  private isSoundComing = false
  private stopWaiting = () => {}
  private patience: ReturnType<typeof setTimeout> | undefined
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
          patience = setTimeout(() => reject(new FilmStalled(`${url} doesn't come`)), longestWait)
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
  whenBroken(tell: () => void): void {
    const { element } = this
    const wait = () => {
      clearTimeout(this.patience)
      // A film that plays still has something to show.
      if (element.readyState < HTMLMediaElement.HAVE_FUTURE_DATA)
        this.patience = setTimeout(tell, longestWait)
    }
    element.onwaiting = element.onprogress = element.oncanplay = wait
    element.onerror = tell
  }

  async play(): Promise<void> {
    const { element } = this
    try {
      await (this.isSoundComing ? element.play() : playAt(this.volume, element))
    } catch (error) {
      const { name } = error as DOMException
      if (name === 'AbortError') return // paused or switched meanwhile
      if (name !== 'NotAllowedError') throw error
      // Without sound it may start at once.
      this.isSoundComing = true
      element.muted = true
      this.stopWaiting = onNextTap(() => {
        this.isSoundComing = false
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
    if (!this.isSoundComing) setLoudness(this.element, volume)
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
    this.stopWaiting()
    this.pause()
    clearTimeout(this.patience)
    this.element.onwaiting = this.element.onprogress = this.element.oncanplay = this.element.onerror = null
    this.element.removeAttribute('src')
    this.element.load()
    this.element.remove()
  }
}
