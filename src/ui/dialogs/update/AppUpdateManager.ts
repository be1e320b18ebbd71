import { reaction } from 'mobx'
import { ask } from '../../../core/api/ask'
import { inAppLogUtil } from '../../../core/inAppLogUtil'
import { navigator } from '../../../core/navigator/Navigator'
import { page } from '../../../core/navigator/page'
import { getLatestVersion } from '../../../model/releaseCalls'
import { packageInfo } from '../../../platform/package/packageInfo'

const updateDialog = page<{ version: string; isForced: boolean }>(
  '/UpdateInfoDialog',
  async () => (await import('./UpdateInfoDialog')).UpdateInfoDialog,
  { kind: 'dialog' },
)

export const AppUpdateManager = {
  /** Offers the newer version, if there is one, or insists on it. */
  async checkForUpdate(): Promise<void> {
    const { data } = await ask(getLatestVersion, { current_version: packageInfo.version })
    const { version_name: version, download_url } = data?.latest_version ?? {}
    if (!data?.has_new_version || !version || !download_url || updateDialog.isOpen) return
    inAppLogUtil.logInfo(`Version ${version} is there; this is ${packageInfo.version}`)
    if (data.force_update) forceUpdate(version)
    else void updateDialog.open({ version, isForced: false })
  },
}

/** Nothing is left beneath the dialog, so that back leaves the app, and nothing may come to lie on it. */
function forceUpdate(version: string): void {
  reaction(
    () => navigator.top?.name !== updateDialog.name,
    (isElsewhere) => {
      if (isElsewhere) updateDialog.openReplacingAll({ version, isForced: true })
    },
    { fireImmediately: true },
  )
}
