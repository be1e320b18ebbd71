import { action, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { showFailToast, showInfoToast } from '../../../core/feedback/toastUtil'
import { sessionLifecycle } from '../../../core/SessionLifecycle'
import { fileMd5, UploadsHelper } from '../../../database/UploadsHelper'
import { S } from '../../../l10n/S'
import { fileName, localFiles } from '../../../platform/files/localFiles'
import { normalizePhoto } from '../../../platform/media/normalizePhoto'
import { photos } from '../../../platform/media/photos'
import { cameraPage } from '../../pages'
import { photoErrorMessage } from '../photoErrorMessage'

/** If the user picks more photos at once, the others are left out and a toast explains the limit. */
const maxPhotosPerPick = 9

/**
 * The photos that the user can choose from, as web apps can't read the phone's gallery: those picked or taken since the
 * app was opened, and recently used ones from earlier. All of them are local paths.
 */
class ImportedPhotos {
  /** Newest first. */
  photos: readonly string[] = []
  /** True while new photos are being processed, which takes a moment for each. */
  isImporting = false
  /** Local paths by file name and content hash, to recognize a photo that is picked again. */
  private readonly pathsByContent = new Map<string, string>()

  constructor() {
    makeObservable<this, 'insert'>(this, {
      photos: observableRef,
      isImporting: observable,
      insert: action,
      clear: action,
    })
  }

  /** Lets the user pick photos in the phone's gallery. Pass the files to `add`. */
  async pickFromGallery({ multiple }: { multiple: boolean }): Promise<File[]> {
    const picked = await photos.pick({ multiple })
    if (picked.length > maxPhotosPerPick)
      showInfoToast(S.current.supportsUploadingUpToZdImages(maxPhotosPerPick))
    return picked.slice(0, maxPhotosPerPick)
  }

  /** Opens the phone's camera app if there is one, or else our own camera. Pass the file to `add`. */
  async takePhoto(): Promise<File | undefined> {
    return photos.hasCameraApp ? photos.takePhoto() : cameraPage.open()
  }

  /** Adds photos and returns their local paths. Shows an error for files that aren't readable photos, and skips them. */
  async add(files: readonly File[]): Promise<string[]> {
    const paths: string[] = []
    runInAction(() => {
      this.isImporting = files.length > 0
    })
    for (const file of files) {
      const photo = await normalizePhoto(file)
      if (photo) {
        const newPath = localFiles.add(photo)
        const path = await this.deduplicate(newPath, await fileMd5(photo))
        if (path !== newPath) await localFiles.delete(newPath)
        paths.push(path)
        this.insert(path)
      } else showFailToast(await photoErrorMessage(file), { snackPosition: 'top' })
    }
    runInAction(() => {
      this.isImporting = false
    })
    return paths
  }

  /** Keeps the next user who signs in from seeing these photos. */
  clear(): void {
    this.photos = []
    this.pathsByContent.clear()
  }

  /** Adds a photo to the front, or moves it there. */
  private insert(path: string): void {
    this.photos = [path, ...this.photos.filter((other) => other !== path)]
  }

  /** Returns the path under which the same photo was added before, or else the given one. */
  private async deduplicate(path: string, hash: string): Promise<string> {
    const key = `${fileName(path)}/${hash || path}`
    const knownPath = this.pathsByContent.get(key)
    // The first file may be gone: recently used photos are deleted once ten others have been used.
    if (knownPath && (await fileExists(knownPath))) return knownPath
    this.pathsByContent.set(key, path)
    return path
  }

  /** The last ten photos at most that this user has used, including those from earlier sessions. Newest first. */
  async getRecentPhotos(userId: string): Promise<string[]> {
    const paths = new Set<string>()
    for (const { mediaStoreId, localFileMd5 } of await UploadsHelper.getMyRecentUploads(userId)) {
      if (mediaStoreId && (await fileExists(mediaStoreId)))
        paths.add(await this.deduplicate(mediaStoreId, localFileMd5 ?? ''))
    }
    return [...paths]
  }

  /** Saves copies of photos that were just used, unless the disk is full. Only the last ten are kept. */
  async saveRecentPhotos(userId: string, paths: readonly string[]): Promise<void> {
    const previousUploads = await UploadsHelper.getMyRecentUploads(userId)
    for (const path of paths) {
      if (await localFiles.persist(path, '')) await UploadsHelper.upsertUploadsByLocalPath(userId, path, path)
    }
    // Delete the oldest photos last, because they may be among those that were used again.
    const recentPaths = new Set(
      (await UploadsHelper.getMyRecentUploads(userId)).map((upload) => upload.localPath),
    )
    for (const { localPath } of previousUploads)
      if (!recentPaths.has(localPath)) await localFiles.releasePersisted(localPath, '')
  }
}

const fileExists = (path: string): Promise<boolean> =>
  localFiles.file(path).then(
    () => true,
    () => false,
  )

export const importedPhotos = new ImportedPhotos()
sessionLifecycle.onSignOut(() => importedPhotos.clear())
