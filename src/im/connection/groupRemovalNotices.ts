import { showInfoToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroupId } from '../../model/group/ids'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'

const prefix = 'ended.'
const storage = () => locator.find(StorageService).storage
const keys = () =>
  storage()
    .keys()
    .filter((key) => key.startsWith(prefix))

/**
 * Groups that others have ended for the user, who hears of each once: as soon as they look, in whichever tab, and also
 * when the phone has stopped the app meanwhile.
 */
export const groupRemovalNotices = {
  add(imGroupId: ImGroupId, text: string): void {
    const key = prefix + imGroupId
    // Another tab may have told it already.
    if (storage().getString(key) === undefined) storage().set(key, text)
    groupRemovalNotices.showPending()
  },

  showPending(): void {
    appLifecycle.whenVisible(() => {
      for (const key of keys()) {
        const text = storage().getString(key)
        if (!text) continue
        storage().set(key, '')
        showInfoToast(text)
      }
    })
  },

  /** The user is in the group again. */
  remove: (imGroupId: ImGroupId): void => storage().remove(prefix + imGroupId),

  clear(): void {
    for (const key of keys()) storage().remove(key)
  },
}
