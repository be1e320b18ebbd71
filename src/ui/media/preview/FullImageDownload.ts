import { makeAutoObservable, runInAction } from 'mobx'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { S } from '../../../l10n/S'
import type { MediaItem } from '../../../model/product/MediaItem'
import { fileCache } from '../../../platform/files/FileCache'
import { NetImagePreload } from '../download/NetImagePreload'

/** The large form of a picture, which is fetched when somebody asks for it. */
export class FullImageDownload {
  status: 'idle' | 'downloading' | 'completed' = 'idle'
  /** From 0 to 1; stays at 0 where the length is unknown. */
  progress = 0
  /** Counts the taps, so that a download that was given up changes nothing. */
  private attempt = 0

  constructor(private readonly item: MediaItem) {
    makeAutoObservable<this, 'item' | 'attempt'>(this, { item: false, attempt: false })
  }

  /** Shown at once when it is on the phone already. */
  async loadIfCached(): Promise<void> {
    const { url, thumbnail } = this.item
    if (url && thumbnail && (await fileCache.isCached(url))) await this.decodeAndShow()
  }

  /** Begins a download, or gives it up. */
  toggleDownload(): void {
    if (this.status === 'idle') void this.download()
    else if (this.status === 'downloading') this.reset()
  }

  private async download(): Promise<void> {
    const attempt = ++this.attempt
    this.status = 'downloading'
    this.progress = 0
    const { url } = this.item
    const isHere = await fileCache
      .url(url, (fraction) => runInAction(() => (this.progress = fraction)))
      .then(
        () => true,
        () => false,
      )
    if (attempt !== this.attempt) return
    if (isHere) return this.decodeAndShow()
    this.reset()
    showFailToast(S.current.networkConnectionFailedPleaseTryAgain)
  }

  /** Decoded before it is shown, it takes its place without a halt. */
  private async decodeAndShow(): Promise<void> {
    const { attempt } = this
    const isGood = await NetImagePreload.checkAndPreload(this.item.url)
    if (attempt === this.attempt) runInAction(() => (this.status = isGood ? 'completed' : 'idle'))
  }

  private reset(): void {
    this.attempt++
    runInAction(() => {
      this.status = 'idle'
    })
  }
}

/** As "2.38MB". */
export function formatFileSize(bytes: number): string {
  if (bytes <= 0) return '0B'
  if (bytes <= 1024) return `${bytes.toFixed(2)}B`
  const units = ['KB', 'MB', 'GB']
  let value = bytes / 1024
  while (value >= 1024 && units.length > 1) {
    value /= 1024
    units.shift()
  }
  return `${value.toFixed(2)}${units[0]}`
}
