import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  observableShallow,
  runInAction,
} from 'mobx'
import { onReconnect } from '../../core/onReconnect'
import { locator } from '../../core/ServiceLocator'
import { session } from '../../core/Session'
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

/** After so many tries without an answer, a photo waits for the user. */
const maxAttempts = 10

const queues = new Map<string, UploadQueue>()

interface RemovalNotice {
  /** The same photo may be attached in another conversation, too. */
  imGroupId: ImGroupId
  paths: string[]
}

/** Tells the other windows which photos were taken out or sent: they may be uploading them, too. */
const removalChannel = new BroadcastChannel('zorvi.attachments')
removalChannel.onmessage = ({ data: { imGroupId, paths } }: MessageEvent<RemovalNotice>) => {
  const queue = queues.get(imGroupId)
  // What is uploaded goes with the list that the windows share.
  const unfinished = queue?.files.filter(({ path, status }) => status !== 'success' && paths.includes(path))
  for (const { path } of unfinished ?? []) queue?.removeLocally(path)
}

/** What the composer has attached, and how far it is uploaded. */
export class UploadQueue {
  /** A conversation's own. It goes on while the user looks at something else. */
  static forGroup(imGroupId: ImGroupId): UploadQueue {
    const queue = queues.get(imGroupId) ?? new UploadQueue(imGroupId)
    queues.set(imGroupId, queue)
    return queue
  }

  readonly files: MessageUploadModel[] = []
  /** What other windows have not uploaded yet. */
  private otherTabsFiles: readonly MessageUploadModel[] = []
  /** Picks of which more files are to come. */
  private pendingReads = 0
  /** Handed to the uploader, by path. */
  private readonly uploadingPaths = new Set<string>()
  /** How often each has failed since the user last asked for it, by path. */
  private readonly failedAttempts = new Map<string, number>()
  private readonly stopRetrying = onReconnect(() => this.retryUnansweredUploads())
  private readonly uploader = locator.put(ImageUploadUtilGroupChat, () => new ImageUploadUtilGroupChat())

  private constructor(private readonly imGroupId: ImGroupId) {
    makeObservable<this, 'otherTabsFiles' | 'pendingReads' | 'updateFile' | 'retryUnansweredUploads'>(this, {
      files: observableShallow,
      otherTabsFiles: observableRef,
      pendingReads: observable,
      isReadingFiles: computed,
      onAddImage: action,
      restore: action,
      retryUploads: action,
      syncFromOtherTab: action,
      removeLocally: action,
      onUploadFile: action,
      retryUnansweredUploads: action,
      updateFile: action,
    })
  }

  /** For the phone to keep: the other windows may be killed. */
  get filesToPersist(): readonly MessageUploadModel[] {
    return [...this.files, ...this.otherTabsFiles]
  }

  /** Photos that were picked for here are still being looked at, which takes a moment for each. */
  get isReadingFiles(): boolean {
    return this.pendingReads > 0
  }

  async trackReading(read: () => Promise<void>): Promise<void> {
    const count = (change: number) =>
      runInAction(() => {
        this.pendingReads += change
      })
    count(1)
    await read().finally(() => count(-1))
  }

  /** Files that the user has picked, as local paths. */
  onAddImage(paths: readonly string[]): void {
    for (const path of paths) {
      if (this.files.some((file) => file.path === path)) continue
      const name = fileName(path)
      this.failedAttempts.delete(path)
      this.files.push({ path, name, mimeType: mimeType(name) ?? 'image/jpeg', status: 'loading' })
    }
    void processQueues()
  }

  /** Puts files back that have been here before. What was not uploaded then is now. */
  restore(files: readonly MessageUploadModel[]): void {
    this.files.unshift(
      // The app was closed before an answer came.
      ...files.map((file) => (file.status === 'loading' ? { ...file, isUnanswered: true } : file)),
    )
    this.retryUploads()
  }

  /** The user has come back to them. */
  retryUploads(): void {
    this.failedAttempts.clear()
    this.retryUnansweredUploads()
  }

  /** Another window has changed them. What isn't uploaded yet stays with the window that picked it. */
  syncFromOtherTab(files: readonly MessageUploadModel[]): void {
    const uploaded = files.filter(({ status }) => status === 'success')
    const own = this.files.filter(
      (file) => !includesFile(uploaded, file) && (file.status !== 'success' || includesFile(files, file)),
    )
    this.otherTabsFiles = files.filter((file) => !includesFile(uploaded, file) && !includesFile(own, file))
    this.files.splice(0, Number.POSITIVE_INFINITY, ...uploaded, ...own)
  }

  remove(path: string): void {
    this.removeLocally(path)
    this.broadcastRemoval([path])
  }

  /** It was taken out or sent, here or in another window. */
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

  /** Empties the queue for a message to be sent. What is not uploaded by now doesn't go with it. */
  onUploadFile(): MessageUploadModel[] {
    const files = this.files.splice(0)
    this.broadcastRemoval(files.map(({ path }) => path))
    return files.filter(({ status }) => status === 'success')
  }

  /** All that was just picked, or one photo that is tried again; undefined when none waits. */
  uploadNextBatch({ isAgain }: { isAgain: boolean }): Promise<void> | undefined {
    const waiting = this.files
      .filter(({ status, isUnanswered = false }) => status === 'loading' && isUnanswered === isAgain)
      .map(({ path }) => path)
      .filter((path) => !this.uploadingPaths.has(path))
    if (waiting.length === 0) return undefined
    const paths = isAgain ? waiting.slice(0, 1) : waiting
    for (const path of paths) this.uploadingPaths.add(path)
    return this.uploader.uploadMultipleFiles(paths, this.onFailure, this.onSuccess)
  }

  /** What is on its way stays as it is, for whoever puts it back. */
  close(): void {
    this.stopRetrying()
    for (const path of this.uploadingPaths) this.uploader.cancel(path)
  }

  private broadcastRemoval(paths: string[]): void {
    removalChannel.postMessage({ imGroupId: this.imGroupId, paths } satisfies RemovalNotice)
  }

  /** What was refused needs a tap. */
  private retryUnansweredUploads(): void {
    for (const { path, status, isUnanswered } of this.files) {
      const tries = this.failedAttempts.get(path) ?? 0
      if (status === 'failed' && isUnanswered && tries < maxAttempts)
        this.updateFile(path, { status: 'loading' })
    }
    void processQueues()
  }

  private readonly onSuccess = ({ path, fileUrl, thumbnailUrl, size }: UploadedFile) => {
    this.updateFile(path, { status: 'success', fileUrl, thumbnailUrl, size })
    // The message is to show it the moment it is sent.
    void fileCache.preload(thumbnailUrl || fileUrl)
  }

  private readonly onFailure = ({ path, message, isCancelled, isUnanswered }: UploadFailure) => {
    if (isCancelled) {
      // It may have been picked again since.
      this.uploadingPaths.delete(path)
      return void processQueues()
    }
    console.debug(`Upload failed: ${message}`)
    this.failedAttempts.set(path, (this.failedAttempts.get(path) ?? 0) + 1)
    this.updateFile(path, { status: 'failed', isUnanswered })
  }

  /** Nothing happens when the file has been removed meanwhile, or uploaded by another window. */
  private updateFile(path: string, change: Partial<MessageUploadModel>): void {
    this.uploadingPaths.delete(path)
    const index = this.files.findIndex((file) => file.path === path && file.status !== 'success')
    if (index >= 0) this.files[index] = { ...this.files[index]!, ...change }
  }
}

let isUploading = false

/** One upload after the other, whichever conversation it belongs to. */
async function processQueues(): Promise<void> {
  if (isUploading) return
  isUploading = true
  for (let upload = startNextUpload(); upload; upload = startNextUpload()) await upload
  isUploading = false
}

/** What was just picked goes first. */
function startNextUpload(): Promise<void> | undefined {
  for (const isAgain of [false, true]) {
    for (const queue of queues.values()) {
      const upload = queue.uploadNextBatch({ isAgain })
      if (upload) return upload
    }
  }
  return undefined
}

const includesFile = (files: readonly MessageUploadModel[], { path }: MessageUploadModel) =>
  files.some((file) => file.path === path)

session.onSignOut(() => {
  for (const queue of queues.values()) queue.close()
  queues.clear()
})
