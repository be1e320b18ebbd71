import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  observableShallow,
  runInAction,
} from 'mobx'
import { onNetworkBack } from '../../core/onNetworkBack'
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
const mostTries = 10

const queues = new Map<string, UploadQueue>()

interface Gone {
  /** The same photo may be attached in another conversation, too. */
  imGroupId: ImGroupId
  paths: string[]
}

/** Tells the other windows which photos were taken out or sent: they may be uploading them, too. */
const gone = new BroadcastChannel('zorvi.attachments')
gone.onmessage = ({ data: { imGroupId, paths } }: MessageEvent<Gone>) => {
  const queue = queues.get(imGroupId)
  // What is uploaded goes with the list that the windows share.
  const unfinished = queue?.files.filter(({ path, status }) => status !== 'success' && paths.includes(path))
  for (const { path } of unfinished ?? []) queue?.drop(path)
}

/** What the composer has attached, and how far it is uploaded. */
export class UploadQueue {
  /** A conversation's own. It goes on while the user looks at something else. */
  static of(imGroupId: ImGroupId): UploadQueue {
    const queue = queues.get(imGroupId) ?? new UploadQueue(imGroupId)
    queues.set(imGroupId, queue)
    return queue
  }

  readonly files: MessageUploadModel[] = []
  /** What other windows have not uploaded yet. */
  private elsewhere: readonly MessageUploadModel[] = []
  /** Picks of which more files are to come. */
  private picksToRead = 0
  /** Handed to the uploader, by path. */
  private readonly underWay = new Set<string>()
  /** How often each has failed since the user last asked for it, by path. */
  private readonly tries = new Map<string, number>()
  private readonly stopRetrying = onNetworkBack(() => this.uploadUnanswered())
  private readonly uploader = locator.put(ImageUploadUtilGroupChat, () => new ImageUploadUtilGroupChat())

  private constructor(private readonly imGroupId: ImGroupId) {
    makeObservable<this, 'elsewhere' | 'picksToRead' | 'change' | 'uploadUnanswered'>(this, {
      files: observableShallow,
      elsewhere: observableRef,
      picksToRead: observable,
      isReading: computed,
      onAddImage: action,
      restore: action,
      resume: action,
      follow: action,
      drop: action,
      onUploadFile: action,
      uploadUnanswered: action,
      change: action,
    })
  }

  /** For the phone to keep: the other windows may be killed. */
  get unsent(): readonly MessageUploadModel[] {
    return [...this.files, ...this.elsewhere]
  }

  /** Photos that were picked for here are still being looked at, which takes a moment for each. */
  get isReading(): boolean {
    return this.picksToRead > 0
  }

  async whileReading(read: () => Promise<void>): Promise<void> {
    const count = (change: number) =>
      runInAction(() => {
        this.picksToRead += change
      })
    count(1)
    await read().finally(() => count(-1))
  }

  /** Files that the user has picked, as local paths. */
  onAddImage(paths: readonly string[]): void {
    for (const path of paths) {
      if (this.files.some((file) => file.path === path)) continue
      const name = fileName(path)
      this.tries.delete(path)
      this.files.push({ path, name, mimeType: mimeType(name) ?? 'image/jpeg', status: 'loading' })
    }
    void uploadWaiting()
  }

  /** Puts files back that have been here before. What was not uploaded then is now. */
  restore(files: readonly MessageUploadModel[]): void {
    this.files.unshift(
      // The app was closed before an answer came.
      ...files.map((file) => (file.status === 'loading' ? { ...file, isUnanswered: true } : file)),
    )
    this.resume()
  }

  /** The user has come back to them. */
  resume(): void {
    this.tries.clear()
    this.uploadUnanswered()
  }

  /** Another window has changed them. What isn't uploaded yet stays with the window that picked it. */
  follow(files: readonly MessageUploadModel[]): void {
    const uploaded = files.filter(({ status }) => status === 'success')
    const own = this.files.filter(
      (file) => !isIn(uploaded, file) && (file.status !== 'success' || isIn(files, file)),
    )
    this.elsewhere = files.filter((file) => !isIn(uploaded, file) && !isIn(own, file))
    this.files.splice(0, Number.POSITIVE_INFINITY, ...uploaded, ...own)
  }

  remove(path: string): void {
    this.drop(path)
    this.tellGone([path])
  }

  /** It was taken out or sent, here or in another window. */
  drop(path: string): void {
    const index = this.files.findIndex((file) => file.path === path)
    if (index >= 0) this.files.splice(index, 1)
    this.uploader.cancel(path)
  }

  retryUploadFile(path: string): void {
    if (this.files.find((file) => file.path === path)?.status !== 'failed') return
    this.tries.delete(path)
    this.change(path, { status: 'loading', isUnanswered: false })
    this.underWay.add(path)
    void this.uploader.uploadSingleFile(path, this.onFailure, this.onSuccess)
  }

  /** Empties the queue for a message to be sent. What is not uploaded by now doesn't go with it. */
  onUploadFile(): MessageUploadModel[] {
    const files = this.files.splice(0)
    this.tellGone(files.map(({ path }) => path))
    return files.filter(({ status }) => status === 'success')
  }

  /** All that was just picked, or one photo that is tried again; undefined when none waits. */
  upload({ isAgain }: { isAgain: boolean }): Promise<void> | undefined {
    const waiting = this.files
      .filter(({ status, isUnanswered = false }) => status === 'loading' && isUnanswered === isAgain)
      .map(({ path }) => path)
      .filter((path) => !this.underWay.has(path))
    if (waiting.length === 0) return undefined
    const paths = isAgain ? waiting.slice(0, 1) : waiting
    for (const path of paths) this.underWay.add(path)
    return this.uploader.uploadMultipleFiles(paths, this.onFailure, this.onSuccess)
  }

  /** What is on its way stays as it is, for whoever puts it back. */
  close(): void {
    this.stopRetrying()
    for (const path of this.underWay) this.uploader.cancel(path)
  }

  private tellGone(paths: string[]): void {
    gone.postMessage({ imGroupId: this.imGroupId, paths } satisfies Gone)
  }

  /** What was refused needs a tap. */
  private uploadUnanswered(): void {
    for (const { path, status, isUnanswered } of this.files) {
      const tries = this.tries.get(path) ?? 0
      if (status === 'failed' && isUnanswered && tries < mostTries) this.change(path, { status: 'loading' })
    }
    void uploadWaiting()
  }

  private readonly onSuccess = ({ path, fileUrl, thumbnailUrl, size }: UploadedFile) => {
    this.change(path, { status: 'success', fileUrl, thumbnailUrl, size })
    // The message is to show it the moment it is sent.
    void fileCache.preload(thumbnailUrl || fileUrl)
  }

  private readonly onFailure = ({ path, message, isCancelled, isUnanswered }: UploadFailure) => {
    if (isCancelled) {
      // It may have been picked again since.
      this.underWay.delete(path)
      return void uploadWaiting()
    }
    console.debug(`Upload failed: ${message}`)
    this.tries.set(path, (this.tries.get(path) ?? 0) + 1)
    this.change(path, { status: 'failed', isUnanswered })
  }

  /** Nothing happens when the file has been removed meanwhile, or uploaded by another window. */
  private change(path: string, change: Partial<MessageUploadModel>): void {
    this.underWay.delete(path)
    const index = this.files.findIndex((file) => file.path === path && file.status !== 'success')
    if (index >= 0) this.files[index] = { ...this.files[index]!, ...change }
  }
}

let isUploading = false

/** One upload after the other, whichever conversation it belongs to. */
async function uploadWaiting(): Promise<void> {
  if (isUploading) return
  isUploading = true
  for (let upload = uploadNext(); upload; upload = uploadNext()) await upload
  isUploading = false
}

/** What was just picked goes first. */
function uploadNext(): Promise<void> | undefined {
  for (const isAgain of [false, true]) {
    for (const queue of queues.values()) {
      const upload = queue.upload({ isAgain })
      if (upload) return upload
    }
  }
  return undefined
}

const isIn = (files: readonly MessageUploadModel[], { path }: MessageUploadModel) =>
  files.some((file) => file.path === path)

session.onRelease(() => {
  for (const queue of queues.values()) queue.close()
  queues.clear()
})
