import { AudioCacheManager } from './AudioCacheManager'
import { playAt, setLoudness } from './loudness'
import { onNextTap } from './onNextTap'

export type PlayerStatus = 'stopped' | 'loading' | 'playing' | 'paused' | 'error'

/** One voice: plays one sound at a time, from this phone when it has been played before. */
export class AudioPlayerManager {
  status: PlayerStatus = 'stopped'
  volume = 1
  onStatusChanged: ((status: PlayerStatus) => void) | undefined

  private readonly player = new Audio()
  /** Counts what was asked for, so that a late answer to an earlier wish changes nothing. */
  private wish = 0
  private stopWaiting = () => {}
  /** The sound is still being looked for. */
  private isPreparing = false
  /** It was paused before it could start. */
  private isHeld = false
  private ownUrl = ''

  constructor() {
    this.player.onplaying = () => this.updateStatus('playing')
    this.player.onpause = () => {
      // The end of a sound counts as a pause too.
      if (!this.player.ended && this.status === 'playing') this.updateStatus('paused')
    }
    this.player.onended = () => {
      // The sound before may end while the next one is looked for.
      if (!this.isPreparing) this.updateStatus('stopped')
    }
    this.player.onerror = () => {
      if (this.player.hasAttribute('src')) this.updateStatus('error')
    }
  }

  async play(url: string): Promise<void> {
    const wish = this.begin()
    this.isPreparing = true
    this.isHeld = false
    this.updateStatus('loading')
    this.player.pause()
    try {
      const kept = await AudioCacheManager.getValidCache(url)
      if (wish !== this.wish) return
      this.setSource(kept ?? url)
      this.isPreparing = false
      if (!this.isHeld) await this.start()
      if (!kept) void AudioCacheManager.download(url)
    } catch {
      if (wish === this.wish) this.updateStatus('error')
    }
  }

  async pause(): Promise<void> {
    this.stopWaiting()
    this.isHeld = true
    this.player.pause()
    if (this.status === 'loading') this.updateStatus('paused')
  }

  async resume(): Promise<void> {
    this.isHeld = false
    if (!this.isPreparing) await this.start().catch(() => this.updateStatus('error'))
  }

  async stop(): Promise<void> {
    this.begin()
    this.updateStatus('stopped')
    this.player.pause()
    this.player.currentTime = 0
  }

  setLooping(isLooping: boolean): void {
    this.player.loop = isLooping
  }

  setVolume(volume: number): void {
    this.volume = Math.min(1, Math.max(0, volume))
    setLoudness(this.player, this.volume)
  }

  dispose(): void {
    this.begin()
    this.onStatusChanged = undefined
    this.player.pause()
    this.player.removeAttribute('src')
    this.player.load()
    URL.revokeObjectURL(this.ownUrl)
  }

  private begin(): number {
    this.stopWaiting()
    this.isPreparing = false
    return ++this.wish
  }

  private setSource(source: string | File): void {
    URL.revokeObjectURL(this.ownUrl)
    this.ownUrl = source instanceof File ? URL.createObjectURL(source) : ''
    this.player.src = this.ownUrl || (source as string)
  }

  private async start(): Promise<void> {
    try {
      await playAt(this.volume, this.player)
    } catch (error) {
      const { name } = error as DOMException
      if (name === 'AbortError') return // paused, or given another sound meanwhile
      if (name !== 'NotAllowedError') throw error
      this.stopWaiting = onNextTap(() => void this.resume())
    }
  }

  private updateStatus(status: PlayerStatus): void {
    if (status === this.status) return
    this.status = status
    this.onStatusChanged?.(status)
  }
}
