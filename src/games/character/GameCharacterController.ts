/*
 * Holds the state behind the page for the user's game photo and moves it between device and back
 * end. Loading fills both the shown and the saved photo, and the difference between the two tells
 * whether there is something to save. Saving uploads a local photo first, then registers its URL
 * as the game photo, and may afterwards make it the account's avatar as well. That last step runs
 * in the background, and its failure does not affect the result of saving.
 */
import { action, computed, makeObservable, observable, runInAction } from 'mobx'
import { ask } from '../../core/api/ask'
import { isSuccessful } from '../../core/api/isSuccessful'
import { eventBus } from '../../core/EventBus'
import { AgoraAvatarEvent } from '../../core/events/AgoraAvatarEvent'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { getFileKeyFromImageUrl } from '../../core/format/getFileKeyFromImageUrl'
import { UserInfoModel } from '../../core/records/UserInfoModel'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import { errorMessageFor, findFirstText } from '../../l10n/errorMessageFor'
import { S } from '../../l10n/S'
import { getGameAvatar, updateGameAvatar } from '../../model/game/gameEndpoints'
import { setAvatarUrl } from '../../model/person/ownEndpoints'
import { fileCache } from '../../platform/files/FileCache'
import { fileName, isLocalFile, localFiles } from '../../platform/files/localFiles'
import { mimeType } from '../../platform/files/mimeType'
import { compressAvatar } from '../../platform/media/compressAvatar'
import { CommonUploadModel } from '../../ui/media/upload/CommonUploadModel'
import { FileUploadService } from '../../ui/media/upload/FileUploadService'
import { setUserGameCharacter } from '../../user/userGameCharacter'

/** Loads and changes the photo with which the user appears in games. */
export class GameCharacterController {
  /** A URL, or the local path of a photo that was just chosen. */
  avatar = ''
  /** The photo stored by the back end. */
  savedAvatar = ''
  /** The account still has its default avatar. */
  isDefaultAvatar = false
  /**
   * Ticked from the start, but it has an effect only while `canSetAsMyAvatar` is true.
   */
  isSetAsMyAvatar = true
  private readonly uploadService = new FileUploadService()

  constructor() {
    makeObservable(this, {
      avatar: observable,
      savedAvatar: observable,
      isDefaultAvatar: observable,
      isSetAsMyAvatar: observable,
      isChanged: computed,
      canSetAsMyAvatar: computed,
      setAvatar: action,
      toggleMyAvatar: action,
    })
  }

  get isChanged(): boolean {
    return this.avatar !== this.savedAvatar
  }

  /**
   * Offered only for a photo from this device, and only to accounts that have not set an avatar of
   * their own.
   */
  get canSetAsMyAvatar(): boolean {
    return this.isDefaultAvatar && isLocalFile(this.avatar)
  }

  setAvatar(avatar: string): void {
    this.avatar = avatar
  }

  toggleMyAvatar(): void {
    this.isSetAsMyAvatar = !this.isSetAsMyAvatar
  }

  async requestGetUserProfile(): Promise<void> {
    const { data, body } = await ask(getGameAvatar, {})
    // On failure the fields keep their values, and a message appears only if the answer has a
    // `detail` text.
    if (!data?.success || !data.data) {
      const errorMessage = findFirstText(body, 'detail')
      if (errorMessage) showFailToast(errorMessage)
      return
    }
    const { avatar_url: avatar = '', is_default_avatar: isDefault = false } = data.data
    runInAction(() => {
      // The user may have chosen another photo while this request was running.
      if (!this.isChanged) this.avatar = avatar
      // Must come after the check above, because `isChanged` compares with this field. With both
      // fields empty, the loaded URL is shown; with a local path already in `avatar`, that path
      // stays and still counts as changed.
      this.savedAvatar = avatar
      this.isDefaultAvatar = isDefault
    })
    if (avatar) setUserGameCharacter(avatar)
  }

  /** Saves the photo. If that fails, shows an error and resolves to false. */
  handleDone(): Promise<boolean> {
    return LoadingUtil.showWhile(this.save())
  }

  private async save(): Promise<boolean> {
    // Read once before the first await, because the user's choices are observable fields that
    // could change during the upload. All steps below use the same values.
    const { avatar, canSetAsMyAvatar, isSetAsMyAvatar } = this
    try {
      // A photo that already has a URL is not uploaded again.
      const url = isLocalFile(avatar) ? await this.upload(await localFiles.file(avatar), avatar) : avatar
      const response = await ask(updateGameAvatar, {
        profile_type: isLocalFile(avatar) ? 'custom' : 'default',
        profile_url: url,
      })
      if (!isSuccessful(response)) {
        showFailToast(errorMessageFor(response))
        return false
      }
      setUserGameCharacter(url)
      // Not awaited, so the page can close without waiting for compression and a possible second
      // upload. `setUserAvatar` catches its own errors, so nothing is left unhandled.
      if (canSetAsMyAvatar && isSetAsMyAvatar) void this.setUserAvatar(avatar, url)
      return true
    } catch {
      showFailToast(S.current.imageUploadFailedItWillWorkNextTime)
      return false
    }
  }

  private async upload(photo: Blob, path: string): Promise<string> {
    const name = fileName(path)
    // A blob without a known type has an empty string here, which is why `||` is used and not
    // `??`. The type then comes from the file name, and finally falls back to JPEG.
    const file = new CommonUploadModel(photo, photo.type || (mimeType(name) ?? 'image/jpeg'), name, path)
    await this.uploadService.uploadFiles([file])
    // The upload service reports its result through the model it was given, so this can be read
    // only after `uploadFiles` has finished.
    return file.fileUrl!
  }

  /** Also uses the photo, already uploaded to `uploadedUrl`, as the account's avatar. Keeps the old one on errors. */
  private async setUserAvatar(path: string, uploadedUrl: string): Promise<void> {
    try {
      const photo = await localFiles.file(path)
      // All members of the user's groups download the avatar, so keep it small.
      const compressed = await compressAvatar(photo)
      if (!compressed) return
      // Getting the very same object back means that nothing was compressed, so the file uploaded
      // for the game serves as the avatar too.
      const url = compressed === photo ? uploadedUrl : await this.upload(compressed, path)
      const key = getFileKeyFromImageUrl(url)
      const response = await ask(setAvatarUrl, {
        file_url: url,
        content_type: 'image/jpeg',
        file_key: key,
      })
      if (!isSuccessful(response)) return
      // Awaited, so that the stored user data and the event follow only once the preload has
      // finished.
      await fileCache.preload(url)
      const storage = locator.find(StorageService)
      // Copies the stored data and replaces only the avatar's URL, so the other fields survive the
      // rewrite.
      const user = { ...storage.getUserInfoData(), avatarUrl: url }
      storage.setUserInfoData(JSON.stringify(UserInfoModel.write!(user)))
      eventBus.fire(new AgoraAvatarEvent())
    } catch (error) {
      console.debug("The account's avatar could not be changed:", error)
    }
  }
}
