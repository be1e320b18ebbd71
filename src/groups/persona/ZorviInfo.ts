import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx'
import { AnalyticsManager } from '../../core/AnalyticsManager'
import { ask } from '../../core/api/ask'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { ThrottleUtils } from '../../core/feedback/ThrottleUtils'
import { showFailToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { failureText } from '../../l10n/failureText'
import { S } from '../../l10n/S'
import type { GroupChat } from '../../model/group/GroupChat'
import { updateZorviNicknameAndImg } from '../../model/group/settingCalls'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { preloadBriefly } from '../../platform/files/preloadBriefly'
import { photos } from '../../platform/media/photos'
import { smallPhoto } from '../../platform/media/smallPhoto'
import { uprightPhoto } from '../../platform/media/uprightPhoto'
import { photoFailureText } from '../../ui/media/photoFailureText'
import { CommonUploadModel } from '../../ui/media/upload/CommonUploadModel'
import { FileUploadService } from '../../ui/media/upload/FileUploadService'

import { updateZorviInGroupIntoIsar } from '../updateZorviInGroupIntoIsar'

/** The assistant's name and picture in one group while somebody changes them. */
export class ZorviInfo {
  nickname: string
  /** Shows the picture that was picked. */
  pickedUrl = ''
  private image: File | undefined
  /** A picture that is stored already needs no second upload when the rest is tried again. */
  private uploaded: { image: File; url: string } | undefined

  /** Somebody else may rename the assistant meanwhile: only what was typed here counts as a wish. */
  private readonly start: string

  constructor(private readonly group: GroupChat) {
    this.start = group.assistantName
    this.nickname = this.start
    makeObservable<this, 'image'>(this, {
      nickname: observable,
      pickedUrl: observable,
      image: observableRef,
      isChanged: computed,
    })
  }

  get isChanged(): boolean {
    return this.image !== undefined || this.newNickname !== ''
  }

  private get newNickname(): string {
    const nickname = this.nickname.trim()
    return nickname === this.start ? '' : nickname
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
    const image = await LoadingUtil.during(pictureOf(picked))
    if (!image) return showFailToast(await photoFailureText(picked))
    this.close()
    runInAction(() => {
      this.image = image
      this.pickedUrl = URL.createObjectURL(image)
    })
  }

  close(): void {
    if (this.pickedUrl) URL.revokeObjectURL(this.pickedUrl)
  }

  /** False when it could not be saved; the user has been told why, and nothing has changed. */
  async save(): Promise<boolean> {
    let isSaved = false
    await ThrottleUtils.throttleAsync(async () => {
      isSaved = await LoadingUtil.during(this.store())
    }, 'zorvi_info_edit_save')
    return isSaved
  }

  private async store(): Promise<boolean> {
    const { group, newNickname, image } = this
    const analytics = locator.find(AnalyticsManager)
    if (image) analytics.event(AnalyticEvent.groupChatZorviAvatarChanged)
    const picture = image && (await this.upload(image))
    if (image && !picture) {
      showFailToast(S.current.imageUploadFailedItWillWorkNextTime)
      return false
    }
    if (newNickname) analytics.event(AnalyticEvent.groupChatZorviNicknameChanged)
    const { name, assistantName, assistantAvatar } = group
    const reply = await ask(updateZorviNicknameAndImg, {
      third_chat_group_id: group.imGroupId,
      ...(newNickname && { zorvi_nickname: newNickname }),
      ...(picture && { img_url: picture }),
    })
    if (!reply.answer?.success) {
      showFailToast(failureText(reply))
      return false
    }
    if (picture) await preloadBriefly(picture)
    runInAction(() => {
      // What differs by now has come with a notice, and may be by somebody who was later.
      const newName = group.assistantName === assistantName && newNickname
      const newPicture = group.assistantAvatar === assistantAvatar && picture
      group.nameAssistant(newName || group.assistantName, newPicture || group.assistantAvatar)
      if (group.isZorvi && group.name === name) group.name = newNickname || name
    })
    void updateZorviInGroupIntoIsar(group.assistantAvatar, group.assistantName, group.imGroupId)
    return true
  }

  private async upload(image: File): Promise<string | undefined> {
    if (this.uploaded?.image === image) return this.uploaded.url
    const file = new CommonUploadModel(image, image.type || 'image/jpeg', image.name, image.name)
    try {
      await new FileUploadService().uploadFiles([file])
    } catch {
      return undefined
    }
    if (file.fileUrl) this.uploaded = { image, url: file.fileUrl }
    return file.fileUrl
  }
}

/** All members load it, for a square as large as a fingertip. */
async function pictureOf(file: File): Promise<File | undefined> {
  const upright = await uprightPhoto(file)
  const photo = upright && (await smallPhoto(upright))
  return photo && new File([photo], upright.name, { type: photo.type })
}
