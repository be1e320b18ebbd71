import { isRetryable } from '../../../core/api/isRetryable'
import { Global } from '../../../core/environment/Global'
import { locator } from '../../../core/ServiceLocator'
import { StorageService } from '../../../core/StorageService'
import { formUploadEndpoint } from '../../../model/message/fileEndpoints'
import { fileName, localFiles } from '../../../platform/files/localFiles'
import { mimeType } from '../../../platform/files/mimeType'
import type { UploadIsolateData, UploadIsolateResponse } from './uploadIsolateEntryPoint'

/** Callers recognize the file by its local `path`, as their list may have changed since the upload started. */
export interface UploadedFile {
  path: string
  fileName: string
  fileUrl: string
  /** Empty if the file has no thumbnail. */
  thumbnailUrl: string
  size?: number | undefined
  content?: string | undefined
}

export interface UploadFailure {
  path: string
  fileName: string
  message: string
  isCancelled?: boolean
  /** True if the back end hasn't rejected the file, so that a later retry may work. */
  isUnanswered?: boolean
}

type OnSuccess = (file: UploadedFile) => void
type OnError = (failure: UploadFailure) => void

const maxRetries = 3

/**
 * Uploads attachments of group chats in batches, one file at a time. Files that fail are retried after the others. All
 * conversations share one instance.
 */
export class ImageUploadUtilGroupChat {
  /** True while a batch is uploading. Another batch is rejected until then. */
  isSequentialUploading = false
  private readonly abortControllers = new Map<string, AbortController>()

  constructor(private readonly send = sendFromWorker) {}

  /** Uploads a file independently of any batch, and without retries. */
  async uploadSingleFile(path: string, onError: OnError, onSuccess: OnSuccess): Promise<void> {
    this.notifyCaller(await this.upload(path, this.createAbortSignal(path)), onError, onSuccess)
  }

  /** Calls back once per file. With the last callback, the next batch can start. */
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
      const hasFailed = 'message' in outcome
      const shouldRetry = hasFailed && item.retries < maxRetries && !item.signal.aborted
      if (shouldRetry) {
        queue.push({ ...item, retries: item.retries + 1 })
        continue
      }
      if (queue.length === 0) this.isSequentialUploading = false
      this.notifyCaller(outcome, onError, onSuccess)
    }
  }

  /** Stops uploading a file, so that the next one can start. The cancelled file is reported as failed. */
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
        uploadUrl: Global.globalBaseUrl + formUploadEndpoint.path,
        headers: { Authorization: `Bearer ${accessToken}` },
      }
      const response = await this.send(data, signal)
      const { success, fileUrl, thumbnailUrl = '', size, content: text, error = 'Upload failed' } = response
      if (!success || !fileUrl) {
        return { path, fileName: name, message: error, isUnanswered: isRetryable(response) }
      }
      return { path, fileName: name, fileUrl, thumbnailUrl, size, content: text }
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error)
      return { path, fileName: name, message, isCancelled: signal.aborted }
    }
  }

  /** Calls back in a microtask, so that an exception in the callback doesn't stop the batch. */
  private notifyCaller(outcome: UploadedFile | UploadFailure, onError: OnError, onSuccess: OnSuccess): void {
    queueMicrotask(() => ('message' in outcome ? onError(outcome) : onSuccess(outcome)))
  }
}

function sendFromWorker(data: UploadIsolateData, signal: AbortSignal): Promise<UploadIsolateResponse> {
  return new Promise((resolve, reject) => {
    const worker = new Worker(new URL('./uploadWorker.ts', import.meta.url), { type: 'module' })
    const finish = (settle: () => void) => {
      worker.terminate()
      settle()
    }
    worker.onmessage = ({ data }: MessageEvent<UploadIsolateResponse>) => finish(() => resolve(data))
    // For example if the worker's code can't be downloaded.
    worker.onerror = ({ message }) =>
      finish(() => resolve({ success: false, error: `Failed to create isolate: ${message}` }))
    signal.addEventListener('abort', () => finish(() => reject(signal.reason)))
    worker.postMessage(data)
  })
}
