import { AnalyticsManager } from '../../core/AnalyticsManager'
import { locator } from '../../core/ServiceLocator'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { singlePhotoPickerPage } from '../pages'
import type { MessageInputChooseType } from './MessageInputChooseType'
import { importedPhotos } from './picker/importedPhotos'

type NonPhotoChoice = Exclude<MessageInputChooseType, 'camera' | 'photos'>

/**
 * Lets the user pick or take photos. Pass files to `importedPhotos.add`. If the user cancels, there's no
 * callback, except from the gallery, which passes an empty list.
 */
export const PhotoUtils = {
  /** Handles a choice in the attachment menu: passes the new photos to the callback, or any other choice as it is. */
  async goToTemplatePhotoDialog(
    choice: MessageInputChooseType,
    callback: (result: File[] | NonPhotoChoice) => void,
  ): Promise<void> {
    if (choice === 'camera') return PhotoUtils.takePhoto(callback)
    if (choice === 'photos') return PhotoUtils.getPhoto(callback)
    if (choice === 'game') locator.find(AnalyticsManager).event(AnalyticEvent.gameFromTazuriBottom)
    callback(choice)
  },

  /** Opens the phone's gallery for up to nine photos. Passes an empty list if the user picked none. */
  async getPhoto(callback: (files: File[]) => void): Promise<void> {
    callback(await importedPhotos.pickFromGallery({ multiple: true }))
  },

  async takePhoto(callback: (files: File[]) => void): Promise<void> {
    const file = await importedPhotos.takePhoto()
    if (file) callback([file])
  },

  /** Opens a page to choose or take a single photo, and passes its local path. */
  async openAlbumAndCamera(callback: (paths: string[]) => void): Promise<void> {
    const path = await singlePhotoPickerPage.open()
    if (path) callback([path])
  },
}
