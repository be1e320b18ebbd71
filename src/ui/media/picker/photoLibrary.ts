import { action, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { showFailToast, showInfoToast } from '../../../core/feedback/toastUtil'
import { session } from '../../../core/Session'
import { fileMd5, UploadsHelper } from '../../../database/UploadsHelper'
import { S } from '../../../l10n/S'
import { fileName, localFiles } from '../../../platform/files/localFiles'
import { normalizePhoto } from '../../../platform/media/normalizePhoto'
import { photos } from '../../../platform/media/photos'
import { cameraPickerPage } from '../../pages'
import { photoErrorMessage } from '../photoErrorMessage'

/** What one visit to the phone's gallery can bring; the rest is left out, and the user hears of it. */
const maxPhotosPerPick = 9

/**
 * The photos that the app knows, by their local paths. A web page can't look into the phone's gallery: these are the
 * ones that the user has handed over since the app was opened, and those of earlier days that were used last.
 */
class PhotoLibrary {
  /** Newest first. */
  photos: readonly string[] = []
  /** New ones are being looked at, which takes a moment for each. */
  isImporting = false
  /** The local path of each photo, by its name and content: one that is picked again is still the same photo. */
  private readonly pathsByContent = new Map<string, string>()

  constructor() {
    makeObservable<this, 'insert'>(this, {
      photos: observableRef,
      isImporting: observable,
      insert: action,
      clear: action,
    })
  }

  /** Lets the user pick from the phone's gallery. What comes is for `add`. */
  async pickFromGallery({ several: multiple }: { several: boolean }): Promise<File[]> {
    const picked = await photos.pick({ several: multiple })
    if (picked.length > maxPhotosPerPick)
      showInfoToast(S.current.supportsUploadingUpToZdImages(maxPhotosPerPick))
    return picked.slice(0, maxPhotosPerPick)
  }

  /** Lets the user take a photo, for `add`: with the phone's own camera app, if there is one. */
  async takePhoto(): Promise<File | undefined> {
    return photos.hasCameraApp ? photos.takePhoto() : cameraPickerPage.open()
  }

  /** Files that are no pictures are left out, and the user hears of it. */
  async add(files: readonly File[]): Promise<string[]> {
    const paths: string[] = []
    runInAction(() => {
      this.isImporting = files.length > 0
    })
    for (const file of files) {
      const photo = await normalizePhoto(file)
      if (photo) {
        const added = localFiles.add(photo)
        const path = await this.deduplicate(added, await fileMd5(photo))
        if (path !== added) await localFiles.delete(added)
        paths.push(path)
        this.insert(path)
      } else showFailToast(await photoErrorMessage(file), { snackPosition: 'top' })
    }
    runInAction(() => {
      this.isImporting = false
    })
    return paths
  }

  /** Whoever signs in next has photos of their own. */
  clear(): void {
    this.photos = []
    this.pathsByContent.clear()
  }

  /** A photo that is here already moves to the front. */
  private insert(path: string): void {
    this.photos = [path, ...this.photos.filter((other) => other !== path)]
  }

  private async deduplicate(path: string, content: string): Promise<string> {
    const key = `${fileName(path)}/${content || path}`
    const known = this.pathsByContent.get(key)
    // One of an earlier day goes from the phone once ten others have been used.
    if (known && (await fileExists(known))) return known
    this.pathsByContent.set(key, path)
    return path
  }

  /** Those that this user has used last, also before the app was opened; newest first, each once, at most ten. */
  async getRecentPhotos(userId: string): Promise<string[]> {
    const paths = new Set<string>()
    for (const { mediaStoreId, localFileMd5 } of await UploadsHelper.getMyRecentUploads(userId)) {
      if (mediaStoreId && (await fileExists(mediaStoreId)))
        paths.add(await this.deduplicate(mediaStoreId, localFileMd5 ?? ''))
    }
    return [...paths]
  }

  /** Notes that the user has used these photos, which stay on the phone in place of the oldest, if it has room. */
  async saveRecentPhotos(userId: string, paths: readonly string[]): Promise<void> {
    const before = await UploadsHelper.getMyRecentUploads(userId)
    for (const path of paths) {
      if (await localFiles.persist(path, '')) await UploadsHelper.upsertUploadsByLocalPath(userId, path, path)
    }
    // Only now: the oldest may be among those that were used again.
    const kept = new Set((await UploadsHelper.getMyRecentUploads(userId)).map((upload) => upload.localPath))
    for (const { localPath } of before)
      if (!kept.has(localPath)) await localFiles.releasePersisted(localPath, '')
  }
}

const fileExists = (path: string): Promise<boolean> =>
  localFiles.file(path).then(
    () => true,
    () => false,
  )

export const photoLibrary = new PhotoLibrary()
session.onSignOut(() => photoLibrary.clear())
