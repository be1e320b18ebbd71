import { makeAutoObservable, runInAction } from 'mobx'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { S } from '../../../l10n/S'
import type { MediaItem } from '../../../model/product/MediaItem'
import { fileCache } from '../../../platform/files/FileCache'
import { NetImagePreload } from '../download/NetImagePreload'

/** Downloads the full version of an image when the user asks for it. */
export class FullImageDownload {
  status: 'idle' | 'downloading' | 'completed' = 'idle'
  /** From 0 to 1. Stays at 0 if the size is unknown. */
  progress = 0
  /** Changes with each start and cancellation, so that the result of a cancelled download is ignored. */
  private attempt = 0

  constructor(private readonly item: MediaItem) {
    makeAutoObservable<this, 'item' | 'attempt'>(this, { item: false, attempt: false })
  }

  /** Shows the full image without a tap if it's already cached. */
  async loadIfCached(): Promise<void> {
    const { url, thumbnail } = this.item
    if (url && thumbnail && (await fileCache.isCached(url))) await this.decodeAndShow()
  }

  /** Starts the download, or cancels it. */
  toggleDownload(): void {
    if (this.status === 'idle') void this.download()
    else if (this.status === 'downloading') this.reset()
  }

  private async download(): Promise<void> {
    const attempt = ++this.attempt
    this.status = 'downloading'
    this.progress = 0
    const { url } = this.item
    const isDownloaded = await fileCache
      .url(url, (fraction) => runInAction(() => (this.progress = fraction)))
      .then(
        () => true,
        () => false,
      )
    if (attempt !== this.attempt) return
    if (isDownloaded) return this.decodeAndShow()
    this.reset()
    showFailToast(S.current.networkConnectionFailedPleaseTryAgain)
  }

  /** Decodes the image before showing it, which would otherwise block the transition. */
  private async decodeAndShow(): Promise<void> {
    const { attempt } = this
    const isDecoded = await NetImagePreload.checkAndPreload(this.item.url)
    if (attempt === this.attempt) runInAction(() => (this.status = isDecoded ? 'completed' : 'idle'))
  }

  private reset(): void {
    this.attempt++
    runInAction(() => {
      this.status = 'idle'
    })
  }
}

/** For example "2.38MB". */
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
