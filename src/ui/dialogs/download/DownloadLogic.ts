import { makeAutoObservable, runInAction } from 'mobx'
import { FileUtils } from '../../media/download/FileUtils'

export interface DocumentDownload {
  conversationId: string
  title: string
  /** Has the back end make the file; resolves to its address, empty when that fails. */
  requestFileUrl: () => Promise<string>
  /** Says what happened, when the dialog has closed. */
  onFailed: () => void
  /** Gets the local path of the file, when the dialog has closed. */
  onDownloaded: (path: string) => void
}

/** Lets a document be made, then downloads it. */
export class DownloadLogic {
  /** From 0 to 1. Guessed while the document is made; its last tenth is the download. */
  progress = 0
  seconds = 0
  private readonly files = new FileUtils()
  private timer?: ReturnType<typeof setInterval>
  private isClosed = false

  constructor(private readonly download: DocumentDownload) {
    makeAutoObservable<this, 'files' | 'timer' | 'download' | 'isClosed'>(this, {
      files: false,
      timer: false,
      download: false,
      isClosed: false,
    })
  }

  /** Resolves to the file's path, or to nothing when it failed or was cancelled. */
  async run(): Promise<string | undefined> {
    const { requestFileUrl, conversationId, title, onFailed } = this.download
    this.timer = setInterval(() => this.tick(), 1000)
    const url = await requestFileUrl().catch(() => '')
    if (this.isClosed) return
    const path =
      url &&
      (await this.files.downloadFile({
        fileName: `${title}_${compactTimestamp(new Date())}.pdf`,
        url,
        body: { conversation_id: conversationId, format: 'pdf' },
        onProgress: (fraction) => this.setProgress(0.9 + fraction / 10),
      }))
    if (this.isClosed) return
    if (!path) return void onFailed()
    this.setProgress(1)
    await new Promise((resolve) => setTimeout(resolve, 100))
    return this.isClosed ? undefined : path
  }

  /** However the dialog was closed: nothing goes on behind it. */
  close(): void {
    this.isClosed = true
    clearInterval(this.timer)
    this.files.cancelDownload()
  }

  private setProgress(progress: number): void {
    runInAction(() => {
      this.progress = progress
    })
  }

  private tick(): void {
    this.seconds++
    if (this.progress < 0.9) this.progress = this.seconds * 0.015
  }
}

const compactTimestamp = (time: Date): string =>
  [
    time.getFullYear(),
    time.getMonth() + 1,
    time.getDate(),
    time.getHours(),
    time.getMinutes(),
    time.getSeconds(),
  ].join('')
