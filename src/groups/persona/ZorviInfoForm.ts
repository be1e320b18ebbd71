import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { ThrottleUtils } from '../../core/feedback/ThrottleUtils'
import { showFailToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { updateAssistantProfile } from '../../model/group/settingEndpoints'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { preloadImageWithTimeout } from '../../platform/files/preloadImageWithTimeout'
import { compressAvatar } from '../../platform/media/compressAvatar'
import { normalizePhoto } from '../../platform/media/normalizePhoto'
import { photos } from '../../platform/media/photos'
import { photoErrorMessage } from '../../ui/media/photoErrorMessage'
import { CommonUploadModel } from '../../ui/media/upload/CommonUploadModel'
import { FileUploadService } from '../../ui/media/upload/FileUploadService'
import { updateZorviInGroupIntoIsar } from '../updateZorviInGroupIntoIsar'

/** Form for the assistant's name and avatar in a group. */
export class ZorviInfoForm {
  nickname: string
  /** Object URL of the picked image. */
  previewUrl = ''
  private pickedImage: File | undefined
  /** Kept, so that a retry doesn't upload the same image again. */
  private uploadedImage: { image: File; url: string } | undefined

  /** Tells the user's changes apart from those of other members, who may rename the assistant meanwhile. */
  private readonly initialNickname: string

  constructor(private readonly group: GroupChat) {
    this.initialNickname = group.assistantName
    this.nickname = this.initialNickname
    makeObservable<this, 'pickedImage'>(this, {
      nickname: observable,
      previewUrl: observable,
      pickedImage: observableRef,
      hasChanges: computed,
    })
  }

  get hasChanges(): boolean {
    return this.pickedImage !== undefined || this.changedNickname !== ''
  }

  private get changedNickname(): string {
    const nickname = this.nickname.trim()
    return nickname === this.initialNickname ? '' : nickname
  }

  setNickname(nickname: string): void {
    runInAction(() => {
      this.nickname = nickname
    })
  }

  async pickImage(): Promise<void> {
    const [picked] = await photos.pick({ multiple: false })
    if (!picked) return
    // Takes up to several seconds. Blocks the form, because saving a new name meanwhile would discard the image.
    const image = await LoadingUtil.showWhile(prepareAvatar(picked))
    if (!image) return showFailToast(await photoErrorMessage(picked))
    this.revokePreviewUrl()
    runInAction(() => {
      this.pickedImage = image
      this.previewUrl = URL.createObjectURL(image)
    })
  }

  revokePreviewUrl(): void {
    if (this.previewUrl) URL.revokeObjectURL(this.previewUrl)
  }

  /** Saves the name and the avatar. If that fails, shows an error, changes nothing and resolves to false. */
  async save(): Promise<boolean> {
    let isSaved = false
    await ThrottleUtils.throttleAsync(async () => {
      isSaved = await LoadingUtil.showWhile(this.submitChanges())
    }, 'zorvi_info_edit_save')
    return isSaved
  }

  private async submitChanges(): Promise<boolean> {
    const { group, changedNickname, pickedImage } = this
    const analytics = locator.find(AnalyticsManager)
    if (pickedImage) analytics.event(AnalyticEvent.groupChatZorviAvatarChanged)
    const imageUrl = pickedImage && (await this.uploadImage(pickedImage))
    if (pickedImage && !imageUrl) {
      showFailToast(S.current.imageUploadFailedItWillWorkNextTime)
      return false
    }
    if (changedNickname) analytics.event(AnalyticEvent.groupChatZorviNicknameChanged)
    const { name, assistantName, assistantAvatar } = group
    const response = await ask(updateAssistantProfile, {
      third_chat_group_id: group.imGroupId,
      ...(changedNickname && { zorvi_nickname: changedNickname }),
      ...(imageUrl && { img_url: imageUrl }),
    })
    if (!response.data?.success) {
      showFailToast(errorMessageFor(response))
      return false
    }
    if (imageUrl) await preloadImageWithTimeout(imageUrl)
    runInAction(() => {
      // Keeps values that changed during the request, because another member may have edited them since.
      const newName = group.assistantName === assistantName && changedNickname
      const newAvatar = group.assistantAvatar === assistantAvatar && imageUrl
      group.setAssistantProfile(newName || group.assistantName, newAvatar || group.assistantAvatar)
      if (group.isZorviGroup && group.name === name) group.name = changedNickname || name
    })
    void updateZorviInGroupIntoIsar(group.assistantAvatar, group.assistantName, group.imGroupId)
    return true
  }

  private async uploadImage(image: File): Promise<string | undefined> {
    if (this.uploadedImage?.image === image) return this.uploadedImage.url
    const file = new CommonUploadModel(image, image.type || 'image/jpeg', image.name, image.name)
    try {
      await new FileUploadService().uploadFiles([file])
    } catch {
      return undefined
    }
    if (file.fileUrl) this.uploadedImage = { image, url: file.fileUrl }
    return file.fileUrl
  }
}

/** Compresses the image, because all members download it and see it only as a small avatar. */
async function prepareAvatar(file: File): Promise<File | undefined> {
  const upright = await normalizePhoto(file)
  const photo = upright && (await compressAvatar(upright))
  return photo && new File([photo], upright.name, { type: photo.type })
}
