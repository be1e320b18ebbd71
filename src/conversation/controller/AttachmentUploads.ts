import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  observableShallow,
  runInAction,
} from 'mobx'
import { retryOnReconnect } from '../../core/retryOnReconnect'
import { locator } from '../../core/ServiceLocator'
import { sessionLifecycle } from '../../core/SessionLifecycle'
import type { ImGroupId } from '../../model/group/ids'
import type { MessageUploadModel } from '../../model/message/MessageUploadModel'
import { fileCache } from '../../platform/files/FileCache'
import { fileName } from '../../platform/files/localFiles'
import { mimeType } from '../../platform/files/mimeType'
import {
  ImageUploadUtilGroupChat,
  type UploadedFile,
  type UploadFailure,
} from '../../ui/media/upload/ImageUploadUtilGroupChat'

/** Number of unanswered attempts after which only the user can retry an upload. */
const maxAttempts = 10

const queues = new Map<string, AttachmentUploads>()

interface RemovalNotice {
  /** Needed because the same photo may also be attached in another conversation. */
  imGroupId: ImGroupId
  paths: string[]
}

/** Tells other tabs which photos were removed or sent, because they may be uploading them, too. */
const removalChannel = new BroadcastChannel('zorvi.attachments')
removalChannel.onmessage = ({ data: { imGroupId, paths } }: MessageEvent<RemovalNotice>) => {
  const queue = queues.get(imGroupId)
  // Finished uploads are removed when the tabs sync the stored draft.
  const unfinished = queue?.files.filter(({ path, status }) => status !== 'success' && paths.includes(path))
  for (const { path } of unfinished ?? []) queue?.removeLocally(path)
}

/** The files attached in a conversation's composer, and their uploads. */
export class AttachmentUploads {
  /** Returns the conversation's queue, which keeps uploading after the conversation is closed. */
  static forGroup(imGroupId: ImGroupId): AttachmentUploads {
    const queue = queues.get(imGroupId) ?? new AttachmentUploads(imGroupId)
    queues.set(imGroupId, queue)
    return queue
  }

  readonly files: MessageUploadModel[] = []
  /** Attachments of this draft that other tabs are still uploading. */
  private otherTabsFiles: readonly MessageUploadModel[] = []
  /** Number of selections whose files are still being read. */
  private pendingReads = 0
  /** Files that were passed to the uploader, by path. */
  private readonly uploadingPaths = new Set<string>()
  /** Number of failures since the user last requested the upload, by path. */
  private readonly failedAttempts = new Map<string, number>()
  private readonly stopRetrying = retryOnReconnect(() => this.retryUnansweredUploads())
  private readonly uploader = locator.put(ImageUploadUtilGroupChat, () => new ImageUploadUtilGroupChat())

  private constructor(private readonly imGroupId: ImGroupId) {
    makeObservable<this, 'otherTabsFiles' | 'pendingReads' | 'updateFile' | 'retryUnansweredUploads'>(this, {
      files: observableShallow,
      otherTabsFiles: observableRef,
      pendingReads: observable,
      isReadingFiles: computed,
      onAddImage: action,
      restoreFiles: action,
      retryUploads: action,
      syncFromOtherTab: action,
      removeLocally: action,
      onUploadFile: action,
      retryUnansweredUploads: action,
      updateFile: action,
    })
  }

  /** The files to store with the draft. Includes those of other tabs, because the system may kill these. */
  get filesToPersist(): readonly MessageUploadModel[] {
    return [...this.files, ...this.otherTabsFiles]
  }

  /** True while selected photos are still being read, which takes a moment for each. */
  get isReadingFiles(): boolean {
    return this.pendingReads > 0
  }

  /** Reads picked photos with this function. `isReadingFiles` is true in the meantime. */
  async trackReading(read: () => Promise<void>): Promise<void> {
    const changePendingReads = (difference: number) =>
      runInAction(() => {
        this.pendingReads += difference
      })
    changePendingReads(1)
    await read().finally(() => changePendingReads(-1))
  }

  /** Attaches and uploads files that the user has picked, given as local paths. */
  onAddImage(paths: readonly string[]): void {
    for (const path of paths) {
      if (this.files.some((file) => file.path === path)) continue
      const name = fileName(path)
      this.failedAttempts.delete(path)
      this.files.push({ path, name, mimeType: mimeType(name) ?? 'image/jpeg', status: 'loading' })
    }
    void processQueues()
  }

  /** Puts back the files of a stored draft or a rejected message, and uploads those that aren't uploaded yet. */
  restoreFiles(files: readonly MessageUploadModel[]): void {
    this.files.unshift(
      // The app was closed during the upload, so retry it like one without a response.
      ...files.map((file) => (file.status === 'loading' ? { ...file, isUnanswered: true } : file)),
    )
    this.retryUploads()
  }

  /** Retries unanswered uploads and resets their limit of attempts. Call when the conversation opens. */
  retryUploads(): void {
    this.failedAttempts.clear()
    this.retryUnansweredUploads()
  }

  /**
   * Applies another tab's changes. The stored draft decides which uploaded files exist. Unfinished uploads stay in the
   * tab where the file was picked.
   */
  syncFromOtherTab(storedFiles: readonly MessageUploadModel[]): void {
    const uploaded = storedFiles.filter(({ status }) => status === 'success')
    const wasRemoved = (file: MessageUploadModel) =>
      file.status === 'success' && !includesFile(storedFiles, file)
    const ownFiles = this.files.filter((file) => !includesFile(uploaded, file) && !wasRemoved(file))
    this.otherTabsFiles = storedFiles.filter(
      (file) => !includesFile(uploaded, file) && !includesFile(ownFiles, file),
    )
    this.files.splice(0, this.files.length, ...uploaded, ...ownFiles)
  }

  remove(path: string): void {
    this.removeLocally(path)
    this.broadcastRemoval([path])
  }

  /** Removes a file and cancels its upload, without notifying the other tabs. */
  removeLocally(path: string): void {
    const index = this.files.findIndex((file) => file.path === path)
    if (index >= 0) this.files.splice(index, 1)
    this.uploader.cancel(path)
  }

  retryUploadFile(path: string): void {
    if (this.files.find((file) => file.path === path)?.status !== 'failed') return
    this.failedAttempts.delete(path)
    this.updateFile(path, { status: 'loading', isUnanswered: false })
    this.uploadingPaths.add(path)
    void this.uploader.uploadSingleFile(path, this.onFailure, this.onSuccess)
  }

  /** Empties the queue and returns the uploaded files, to be sent with a message. Drops unfinished uploads. */
  onUploadFile(): MessageUploadModel[] {
    const files = this.files.splice(0)
    this.broadcastRemoval(files.map(({ path }) => path))
    return files.filter(({ status }) => status === 'success')
  }

  /**
   * Uploads all newly picked files, or with `isRetry` the next single file to retry. Returns undefined if none is
   * waiting.
   */
  uploadNextBatch({ isRetry }: { isRetry: boolean }): Promise<void> | undefined {
    const waiting = this.files
      .filter(({ status, isUnanswered = false }) => status === 'loading' && isUnanswered === isRetry)
      .map(({ path }) => path)
      .filter((path) => !this.uploadingPaths.has(path))
    if (waiting.length === 0) return undefined
    const paths = isRetry ? waiting.slice(0, 1) : waiting
    for (const path of paths) this.uploadingPaths.add(path)
    return this.uploader.uploadMultipleFiles(paths, this.onFailure, this.onSuccess)
  }

  /** Cancels the uploads but keeps the status of the files, so that `restoreFiles` resumes them. */
  close(): void {
    this.stopRetrying()
    for (const path of this.uploadingPaths) this.uploader.cancel(path)
  }

  private broadcastRemoval(paths: string[]): void {
    removalChannel.postMessage({ imGroupId: this.imGroupId, paths } satisfies RemovalNotice)
  }

  /** Retries uploads that got no response. Only the user can retry rejected ones. */
  private retryUnansweredUploads(): void {
    for (const { path, status, isUnanswered } of this.files) {
      const attempts = this.failedAttempts.get(path) ?? 0
      if (status === 'failed' && isUnanswered && attempts < maxAttempts)
        this.updateFile(path, { status: 'loading' })
    }
    void processQueues()
  }

  private readonly onSuccess = ({ path, fileUrl, thumbnailUrl, size }: UploadedFile) => {
    this.updateFile(path, { status: 'success', fileUrl, thumbnailUrl, size })
    // Preload the thumbnail so that the sent message shows it immediately.
    void fileCache.preload(thumbnailUrl || fileUrl)
  }

  private readonly onFailure = ({ path, message, isCancelled, isUnanswered }: UploadFailure) => {
    if (isCancelled) {
      // If the user has picked the file again in the meantime, its new upload can start now.
      this.uploadingPaths.delete(path)
      return void processQueues()
    }
    console.debug(`Upload failed: ${message}`)
    this.failedAttempts.set(path, (this.failedAttempts.get(path) ?? 0) + 1)
    this.updateFile(path, { status: 'failed', isUnanswered })
  }

  /** Does nothing if the file has been removed, or uploaded by another tab, in the meantime. */
  private updateFile(path: string, change: Partial<MessageUploadModel>): void {
    this.uploadingPaths.delete(path)
    const index = this.files.findIndex((file) => file.path === path && file.status !== 'success')
    if (index >= 0) this.files[index] = { ...this.files[index]!, ...change }
  }
}

let isUploading = false

/** Uploads one batch at a time, across all conversations. */
async function processQueues(): Promise<void> {
  if (isUploading) return
  isUploading = true
  for (let upload = startNextUpload(); upload; upload = startNextUpload()) await upload
  isUploading = false
}

/** Starts the next upload in any conversation: newly picked files first, then retries. */
function startNextUpload(): Promise<void> | undefined {
  for (const isRetry of [false, true]) {
    for (const queue of queues.values()) {
      const upload = queue.uploadNextBatch({ isRetry })
      if (upload) return upload
    }
  }
  return undefined
}

const includesFile = (files: readonly MessageUploadModel[], { path }: MessageUploadModel) =>
  files.some((file) => file.path === path)

sessionLifecycle.onSignOut(() => {
  for (const queue of queues.values()) queue.close()
  queues.clear()
})
