import { AudioCacheManager } from './AudioCacheManager'
import { onNextUserGesture } from './onNextUserGesture'
import { playWithVolume, setPlayerVolume } from './playerVolume'

export type PlayerStatus = 'stopped' | 'loading' | 'playing' | 'paused' | 'error'

/** Plays one sound at a time, from the cache if it was played before. */
export class AudioPlayerManager {
  status: PlayerStatus = 'stopped'
  volume = 1
  onStatusChanged: ((status: PlayerStatus) => void) | undefined

  private readonly player = new Audio()
  /** Identifies the latest request, so that late results of earlier ones can be ignored. */
  private requestCount = 0
  private cancelTapRetry = () => {}
  /** True while the cache is being searched for the sound. */
  private isLoadingSource = false
  /** Keeps a sound that was paused while loading from starting. */
  private isPauseRequested = false
  private objectUrl = ''

  constructor() {
    this.player.onplaying = () => this.updateStatus('playing')
    this.player.onpause = () => {
      // Browsers fire `pause` at the end of a sound, too.
      if (!this.player.ended && this.status === 'playing') this.updateStatus('paused')
    }
    this.player.onended = () => {
      // The previous sound may end while the next one is loading.
      if (!this.isLoadingSource) this.updateStatus('stopped')
    }
    this.player.onerror = () => {
      if (this.player.hasAttribute('src')) this.updateStatus('error')
    }
  }

  async play(url: string): Promise<void> {
    const requestId = this.startRequest()
    this.isLoadingSource = true
    this.isPauseRequested = false
    this.updateStatus('loading')
    this.player.pause()
    try {
      const cachedFile = await AudioCacheManager.getValidCache(url)
      if (requestId !== this.requestCount) return
      this.setSource(cachedFile ?? url)
      this.isLoadingSource = false
      if (!this.isPauseRequested) await this.start()
      if (!cachedFile) void AudioCacheManager.download(url)
    } catch {
      if (requestId === this.requestCount) this.updateStatus('error')
    }
  }

  async pause(): Promise<void> {
    this.cancelTapRetry()
    this.isPauseRequested = true
    this.player.pause()
    if (this.status === 'loading') this.updateStatus('paused')
  }

  async resume(): Promise<void> {
    this.isPauseRequested = false
    if (!this.isLoadingSource) await this.start().catch(() => this.updateStatus('error'))
  }

  async stop(): Promise<void> {
    this.startRequest()
    this.updateStatus('stopped')
    this.player.pause()
    this.player.currentTime = 0
  }

  setLooping(isLooping: boolean): void {
    this.player.loop = isLooping
  }

  setVolume(volume: number): void {
    this.volume = Math.min(1, Math.max(0, volume))
    setPlayerVolume(this.player, this.volume)
  }

  dispose(): void {
    this.startRequest()
    this.onStatusChanged = undefined
    this.player.pause()
    this.player.removeAttribute('src')
    this.player.load()
    URL.revokeObjectURL(this.objectUrl)
  }

  /** Cancels earlier requests, whose late results are ignored. Returns the id of the new one. */
  private startRequest(): number {
    this.cancelTapRetry()
    this.isLoadingSource = false
    return ++this.requestCount
  }

  private setSource(source: string | File): void {
    URL.revokeObjectURL(this.objectUrl)
    this.objectUrl = source instanceof File ? URL.createObjectURL(source) : ''
    this.player.src = this.objectUrl || (source as string)
  }

  private async start(): Promise<void> {
    try {
      await playWithVolume(this.volume, this.player)
    } catch (error) {
      const { name } = error as DOMException
      if (name === 'AbortError') return // paused, or another sound was set
      if (name !== 'NotAllowedError') throw error
      this.cancelTapRetry = onNextUserGesture(() => void this.resume())
    }
  }

  private updateStatus(status: PlayerStatus): void {
    if (status === this.status) return
    this.status = status
    this.onStatusChanged?.(status)
  }
}
