import { AudioCacheManager } from './AudioCacheManager'
import { onNextUserGesture } from './onNextUserGesture'
import { playWithVolume, setPlayerVolume } from './playerVolume'

export type PlayerStatus = 'stopped' | 'loading' | 'playing' | 'paused' | 'error'

/** One voice: plays one sound at a time, from this phone when it has been played before. */
export class AudioPlayerManager {
  status: PlayerStatus = 'stopped'
  volume = 1
  onStatusChanged: ((status: PlayerStatus) => void) | undefined

  private readonly player = new Audio()
  /** Counts what was asked for, so that a late answer to an earlier wish changes nothing. */
  private requestCount = 0
  private cancelTapRetry = () => {}
  /** The sound is still being looked for. */
  private isLoadingSource = false
  /** It was paused before it could start. */
  private isPauseRequested = false
  private objectUrl = ''

  constructor() {
    this.player.onplaying = () => this.updateStatus('playing')
    this.player.onpause = () => {
      // The end of a sound counts as a pause too.
      if (!this.player.ended && this.status === 'playing') this.updateStatus('paused')
    }
    this.player.onended = () => {
      // The sound before may end while the next one is looked for.
      if (!this.isLoadingSource) this.updateStatus('stopped')
    }
    this.player.onerror = () => {
      if (this.player.hasAttribute('src')) this.updateStatus('error')
    }
  }

  async play(url: string): Promise<void> {
    const wish = this.startRequest()
    this.isLoadingSource = true
    this.isPauseRequested = false
    this.updateStatus('loading')
    this.player.pause()
    try {
      const kept = await AudioCacheManager.getValidCache(url)
      if (wish !== this.requestCount) return
      this.setSource(kept ?? url)
      this.isLoadingSource = false
      if (!this.isPauseRequested) await this.start()
      if (!kept) void AudioCacheManager.download(url)
    } catch {
      if (wish === this.requestCount) this.updateStatus('error')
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
      if (name === 'AbortError') return // paused, or given another sound meanwhile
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
