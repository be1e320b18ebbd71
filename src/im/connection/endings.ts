import { showInfoToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { StorageService } from '../../core/StorageService'
import type { ImGroupId } from '../../model/group/ids'
import { appLifecycle } from '../../platform/lifecycle/appLifecycle'

const prefix = 'ended.'
const stored = () => locator.find(StorageService).storage
const keys = () =>
  stored()
    .keys()
    .filter((key) => key.startsWith(prefix))

/**
 * Groups that others have ended for the user, who hears of each once: as soon as they look, in whichever tab, and also
 * when the phone has stopped the app meanwhile.
 */
export const endings = {
  add(imGroupId: ImGroupId, text: string): void {
    const key = prefix + imGroupId
    // Another tab may have told it already.
    if (stored().text(key) === undefined) stored().set(key, text)
    endings.tell()
  },

  tell(): void {
    appLifecycle.whenSeen(() => {
      for (const key of keys()) {
        const text = stored().text(key)
        if (!text) continue
        stored().set(key, '')
        showInfoToast(text)
      }
    })
  },

  /** The user is in the group again. */
  remove: (imGroupId: ImGroupId): void => stored().remove(prefix + imGroupId),

  clear(): void {
    for (const key of keys()) stored().remove(key)
  },
}
