import { action, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { session } from '../../../core/Session'
import { UploadsHelper } from '../../../database/UploadsHelper'
import { S } from '../../../l10n/S'
import { fileName, localFiles } from '../../../platform/files/localFiles'
import { photos } from '../../../platform/media/photos'
import { uprightPhoto } from '../../../platform/media/uprightPhoto'
import { openCameraPickerPage } from '../camera/openCameraPickerPage'

/** What one visit to the phone's gallery can bring; the rest is left out. */
const mostPhotos = 9

/**
 * The photos that the app knows, by their local paths. A web page can't look into the phone's gallery: these are the
 * ones that the user has handed over since the app was opened, and those of earlier days that were used last.
 */
class PhotoLibrary {
  /** Newest first. */
  photos: readonly string[] = []
  /** New ones are being looked at, which takes a moment for each. */
  isReading = false
  /** What the phone's gallery says of each, by local path: picking a photo again gives it a new path. */
  private readonly origins = new Map<string, string>()

  constructor() {
    makeObservable(this, { photos: observableRef, isReading: observable, insert: action, forget: action })
  }

  /** Lets the user pick from the phone's gallery. */
  async pick({ several }: { several: boolean }): Promise<string[]> {
    return this.add((await photos.pick({ several })).slice(0, mostPhotos))
  }

  /** Lets the user take a photo: with the phone's own camera app, if there is one. */
  async take(): Promise<string | undefined> {
    const photo = photos.hasCameraApp ? await photos.take() : await openCameraPickerPage()
    return photo && (await this.add([photo]))[0]
  }

  /** Files that are no pictures are left out, and the user hears of it. */
  async add(files: readonly File[]): Promise<string[]> {
    const paths: string[] = []
    runInAction(() => {
      this.isReading = files.length > 0
    })
    for (const file of files) {
      const photo = await uprightPhoto(file)
      if (photo) {
        const path = localFiles.add(photo)
        paths.push(path)
        this.insert(path, `${file.name}/${file.size}/${file.lastModified}`)
      } else showFailToast(S.current.unsupportedFileType, { snackPosition: 'top' })
    }
    runInAction(() => {
      this.isReading = false
    })
    return paths
  }

  /** Whoever signs in next has photos of their own. */
  forget(): void {
    this.photos = []
  }

  /** A photo that is here already moves to the front. */
  insert(path: string, origin = path): void {
    this.photos = [path, ...this.photos.filter((other) => this.origins.get(other) !== origin)]
    this.origins.set(path, origin)
  }

  /** Those that this user has used last, also before the app was opened; newest first, each once, at most ten. */
  async recent(userId: string): Promise<string[]> {
    const paths = new Map<string, string>()
    for (const { mediaStoreId, localFileMd5 } of await UploadsHelper.getMyRecentUploads(userId)) {
      const origin = `${fileName(mediaStoreId ?? '')}/${localFileMd5}`
      if (!mediaStoreId || paths.has(origin)) continue
      const isThere = await localFiles.file(mediaStoreId).catch(() => undefined)
      if (isThere) paths.set(origin, mediaStoreId)
    }
    return [...paths.values()]
  }

  /** Notes that the user has used this photo, which stays on the phone in place of the oldest one, if it has room. */
  async remember(userId: string, path: string): Promise<void> {
    const before = await UploadsHelper.getMyRecentUploads(userId)
    if (!(await localFiles.keep(path))) return
    await UploadsHelper.upsertUploadsByLocalPath(userId, path, path)
    const kept = new Set((await UploadsHelper.getMyRecentUploads(userId)).map((upload) => upload.localPath))
    for (const { localPath } of before) if (!kept.has(localPath)) await localFiles.drop(localPath)
  }
}

export const photoLibrary = new PhotoLibrary()
session.onRelease(() => photoLibrary.forget())
