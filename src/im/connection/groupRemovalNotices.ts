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
 * Notices about groups that were disbanded, or that the user was removed from. Each is shown once, in the first visible
 * tab. Persisted, because the phone may kill the app before that.
 */
export const groupRemovalNotices = {
  add(imGroupId: ImGroupId, text: string): void {
    const key = prefix + imGroupId
    // Another tab may have shown the notice already.
    if (storage().getString(key) === undefined) storage().set(key, text)
    groupRemovalNotices.showPending()
  },

  showPending(): void {
    appLifecycle.whenVisible(() => {
      for (const key of keys()) {
        const text = storage().getString(key)
        if (!text) continue
        // Keeps the key, because another tab may still add the same notice.
        storage().set(key, '')
        showInfoToast(text)
      }
    })
  },

  /** Call this when the user has been added to the group again. */
  remove: (imGroupId: ImGroupId): void => storage().remove(prefix + imGroupId),

  clear(): void {
    for (const key of keys()) storage().remove(key)
  },
}
