import { AnalyticsManager } from '../../core/AnalyticsManager'
import { locator } from '../../core/ServiceLocator'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { assetPickerPage } from '../pages'
import type { MessageInputChooseType } from './MessageInputChooseType'
import { photoLibrary } from './picker/photoLibrary'

type NonPhotoChoice = Exclude<MessageInputChooseType, 'camera' | 'photos'>

/**
 * Gets photos from the user. A refused permission, a closed camera, an empty choice: then nobody is called back. Files
 * are for `photoLibrary.add`.
 */
export const PhotoUtils = {
  /** Carries out what was chosen in a composer. Other choices than photos are handed back. */
  async goToTemplatePhotoDialog(
    choice: MessageInputChooseType,
    callback: (result: File[] | NonPhotoChoice) => void,
  ): Promise<void> {
    if (choice === 'camera') return PhotoUtils.takePhoto(callback)
    if (choice === 'photos') return PhotoUtils.getPhoto(callback)
    if (choice === 'game') locator.find(AnalyticsManager).event(AnalyticEvent.gameFromTazuriBottom)
    callback(choice)
  },

  /** Up to nine photos of the phone's gallery; an empty list when the user picked none. */
  async getPhoto(callback: (files: File[]) => void): Promise<void> {
    callback(await photoLibrary.pickFromGallery({ several: true }))
  },

  async takePhoto(callback: (files: File[]) => void): Promise<void> {
    const file = await photoLibrary.takePhoto()
    if (file) callback([file])
  },

  /** One photo, from the gallery, the camera or those at hand, as a local path. */
  async openAlbumAndCamera(callback: (paths: string[]) => void): Promise<void> {
    const path = await assetPickerPage.open()
    if (path) callback([path])
  },
}
