import { makeAutoObservable, runInAction } from 'mobx'
import { FileUtils } from '../../media/download/FileUtils'

export interface DocumentDownload {
  conversationId: string
  title: string
  /** Has the back end create the file. Resolves to its URL, or to an empty string if that fails. */
  requestFileUrl: () => Promise<string>
  /** Called after the dialog has closed, to show an error message. */
  onFailed: () => void
  /** Called after the dialog has closed, with the file's local path. */
  onDownloaded: (path: string) => void
}

/** Progress at which the creation of the document ends and the download starts. */
export const progressAtDownloadStart = 0.9
/** Gets to `progressAtDownloadStart` in a minute. */
const estimatedProgressPerSecond = 0.015

/** Has the back end create a document, then downloads it. */
export class DownloadLogic {
  /** From 0 to 1. An estimate while the document is created; the download is the last tenth. */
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

  /** Resolves to the file's path, or to undefined if it failed or was canceled. */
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
        onProgress: (fraction) => this.setProgress(progressAtDownloadStart + fraction / 10),
      }))
    if (this.isClosed) return
    if (!path) return void onFailed()
    this.setProgress(1)
    // Let the user see the full progress bar before the dialog closes.
    await new Promise((resolve) => setTimeout(resolve, 100))
    return this.isClosed ? undefined : path
  }

  /** Cancels the download. Runs however the dialog was closed. */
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
    if (this.progress < progressAtDownloadStart) this.progress = this.seconds * estimatedProgressPerSecond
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
