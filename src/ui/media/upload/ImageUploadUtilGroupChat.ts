import { isFinalResponse } from '../../../core/api/isFinalResponse'
import { Global } from '../../../core/environment/Global'
import { locator } from '../../../core/ServiceLocator'
import { StorageService } from '../../../core/StorageService'
import { uploadFile } from '../../../model/message/fileCalls'
import { fileName, localFiles } from '../../../platform/files/localFiles'
import { mimeType } from '../../../platform/files/mimeType'
import type { UploadIsolateData, UploadIsolateResponse } from './uploadIsolateEntryPoint'

/** `path` is the local file's, in both: files may have come and gone since the upload began. */
export interface UploadedFile {
  path: string
  fileName: string
  fileUrl: string
  /** Empty when the file has none. */
  thumbnailUrl: string
  size?: number | undefined
  content?: string | undefined
}

export interface UploadFailure {
  path: string
  fileName: string
  message: string
  /** By `cancel`. */
  isCancelled?: boolean
  /** Nobody has refused it: it may go up later. */
  isUnanswered?: boolean
}

type OnSuccess = (file: UploadedFile) => void
type OnError = (failure: UploadFailure) => void

const maxRetries = 3

/**
 * Uploads what people attach in a group chat. A batch goes up one file at a time; one that fails waits behind the
 * others for its next try. All conversations share one instance.
 */
export class ImageUploadUtilGroupChat {
  /** A batch is on its way; another one is refused meanwhile. */
  isSequentialUploading = false
  private readonly abortControllers = new Map<string, AbortController>()

  constructor(private readonly send = sendFromWorker) {}

  /** Apart from any batch, and tried once. */
  async uploadSingleFile(path: string, onError: OnError, onSuccess: OnSuccess): Promise<void> {
    this.notifyCaller(await this.upload(path, this.createAbortSignal(path)), onError, onSuccess)
  }

  /** The caller hears of each file once, the last time when the next batch may begin. */
  async uploadMultipleFiles(paths: readonly string[], onError: OnError, onSuccess: OnSuccess): Promise<void> {
    if (paths.length === 0) return
    if (this.isSequentialUploading) {
      const message = 'Another sequential upload is already in progress'
      return onError({ path: '', fileName: 'Sequential Upload', message })
    }
    this.isSequentialUploading = true
    const queue = paths.map((path) => ({ path, retries: 0, signal: this.createAbortSignal(path) }))
    for (let item = queue.shift(); item; item = queue.shift()) {
      const outcome = await this.upload(item.path, item.signal)
      if ('message' in outcome && item.retries < maxRetries && !item.signal.aborted) {
        queue.push({ ...item, retries: item.retries + 1 })
        continue
      }
      if (queue.length === 0) this.isSequentialUploading = false
      this.notifyCaller(outcome, onError, onSuccess)
    }
  }

  /** The file is not wanted any more, so the others need not wait for it; it counts as failed. */
  cancel(path: string): void {
    this.abortControllers.get(path)?.abort()
  }

  private createAbortSignal(path: string): AbortSignal {
    const controller = new AbortController()
    this.abortControllers.set(path, controller)
    return controller.signal
  }

  private async upload(path: string, signal: AbortSignal): Promise<UploadedFile | UploadFailure> {
    const name = fileName(path)
    try {
      const content = await localFiles.file(path)
      signal.throwIfAborted()
      const type = mimeType(name) ?? 'application/octet-stream'
      const accessToken = locator.find(StorageService).getLoginData().access_token ?? ''
      const data = {
        file: new File([content], name, { type }),
        uploadUrl: Global.globalBaseUrl + uploadFile.path,
        headers: { Authorization: `Bearer ${accessToken}` },
      }
      const reply = await this.send(data, signal)
      const { success, fileUrl, thumbnailUrl = '', size, content: text, error = 'Upload failed' } = reply
      if (!success || !fileUrl) {
        return { path, fileName: name, message: error, isUnanswered: !isFinalResponse(reply) }
      }
      return { path, fileName: name, fileUrl, thumbnailUrl, size, content: text }
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error)
      return { path, fileName: name, message, isCancelled: signal.aborted }
    }
  }

  /** In a task of its own: what goes wrong in the listener must not stop the batch. */
  private notifyCaller(outcome: UploadedFile | UploadFailure, onError: OnError, onSuccess: OnSuccess): void {
    queueMicrotask(() => ('message' in outcome ? onError(outcome) : onSuccess(outcome)))
  }
}

function sendFromWorker(data: UploadIsolateData, signal: AbortSignal): Promise<UploadIsolateResponse> {
  return new Promise((resolve, reject) => {
    const worker = new Worker(new URL('./uploadWorker.ts', import.meta.url), { type: 'module' })
    const end = (settle: () => void) => {
      worker.terminate()
      settle()
    }
    worker.onmessage = ({ data }: MessageEvent<UploadIsolateResponse>) => end(() => resolve(data))
    // Its code comes over the network, too.
    worker.onerror = ({ message }) =>
      end(() => resolve({ success: false, error: `Failed to create isolate: ${message}` }))
    signal.addEventListener('abort', () => end(() => reject(signal.reason)))
    worker.postMessage(data)
  })
}
