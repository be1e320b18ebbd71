import { reaction } from 'mobx'
import { ask } from '../../../core/api/ask'
import { inAppLogUtil } from '../../../core/inAppLogUtil'
import { navigator } from '../../../core/navigator/Navigator'
import { page } from '../../../core/navigator/page'
import { getUpdateInfo } from '../../../model/releaseEndpoints'
import { packageInfo } from '../../../platform/package/packageInfo'

const updateDialog = page<{ version: string; isForced: boolean }>(
  '/UpdateInfoDialog',
  async () => (await import('./UpdateInfoDialog')).UpdateInfoDialog,
  { kind: 'dialog' },
)

export const AppUpdateManager = {
  /** Opens a dialog if there's a new version, which the back end can make mandatory. */
  async checkForUpdate(): Promise<void> {
    const { data } = await ask(getUpdateInfo, { current_version: packageInfo.version })
    const { version_name: version, download_url } = data?.latest_version ?? {}
    if (!data?.has_new_version || !version || !download_url || updateDialog.isOpen) return
    inAppLogUtil.logInfo(`Version ${version} is available, running version ${packageInfo.version}`)
    if (data.force_update) forceUpdate(version)
    else void updateDialog.open({ version, isForced: false })
  },
}

/** Closes all pages, so that the back button leaves the app. Opens the dialog again if it gets closed or covered. */
function forceUpdate(version: string): void {
  reaction(
    () => navigator.top?.name !== updateDialog.name,
    (needsDialog) => {
      if (needsDialog) updateDialog.openReplacingAll({ version, isForced: true })
    },
    { fireImmediately: true },
  )
}
