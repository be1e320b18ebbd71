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
import { updateAssistantProfile } from '../../model/group/settingCalls'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { preloadWithTimeout } from '../../platform/files/preloadWithTimeout'
import { compressPhoto } from '../../platform/media/compressPhoto'
import { normalizePhoto } from '../../platform/media/normalizePhoto'
import { photos } from '../../platform/media/photos'
import { photoErrorMessage } from '../../ui/media/photoErrorMessage'
import { CommonUploadModel } from '../../ui/media/upload/CommonUploadModel'
import { FileUploadService } from '../../ui/media/upload/FileUploadService'

import { updateZorviInGroupIntoIsar } from '../updateZorviInGroupIntoIsar'

/** The assistant's name and picture in one group while somebody changes them. */
export class ZorviInfoForm {
  nickname: string
  /** Shows the picture that was picked. */
  previewUrl = ''
  private pickedImage: File | undefined
  /** A picture that is stored already needs no second upload when the rest is tried again. */
  private uploadedImage: { image: File; url: string } | undefined

  /** Somebody else may rename the assistant meanwhile: only what was typed here counts as a wish. */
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
    const [picked] = await photos.pick({ several: false })
    if (!picked) return
    // It may take seconds: who saved the name meanwhile would lose the picture.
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

  /** False when it could not be saved; the user has been told why, and nothing has changed. */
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
    const picture = pickedImage && (await this.uploadImage(pickedImage))
    if (pickedImage && !picture) {
      showFailToast(S.current.imageUploadFailedItWillWorkNextTime)
      return false
    }
    if (changedNickname) analytics.event(AnalyticEvent.groupChatZorviNicknameChanged)
    const { name, assistantName, assistantAvatar } = group
    const reply = await ask(updateAssistantProfile, {
      third_chat_group_id: group.imGroupId,
      ...(changedNickname && { zorvi_nickname: changedNickname }),
      ...(picture && { img_url: picture }),
    })
    if (!reply.data?.success) {
      showFailToast(errorMessageFor(reply))
      return false
    }
    if (picture) await preloadWithTimeout(picture)
    runInAction(() => {
      // What differs by now has come with a notice, and may be by somebody who was later.
      const newName = group.assistantName === assistantName && changedNickname
      const newPicture = group.assistantAvatar === assistantAvatar && picture
      group.setAssistantProfile(newName || group.assistantName, newPicture || group.assistantAvatar)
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

/** All members load it, for a square as large as a fingertip. */
async function prepareAvatar(file: File): Promise<File | undefined> {
  const upright = await normalizePhoto(file)
  const photo = upright && (await compressPhoto(upright))
  return photo && new File([photo], upright.name, { type: photo.type })
}
