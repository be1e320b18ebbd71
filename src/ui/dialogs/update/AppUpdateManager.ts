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
    const { answer } = await ask(getLatestVersion, { current_version: packageInfo.version })
    const { version_name: version, download_url } = answer?.latest_version ?? {}
    if (!answer?.has_new_version || !version || !download_url || updateDialog.isOpen) return
    inAppLogUtil.logInfo(`Version ${version} is there; this is ${packageInfo.version}`)
    if (answer.force_update) insistOn(version)
    else void updateDialog.open({ version, isForced: false })
  },
}

/** Nothing is left beneath the dialog, so that back leaves the app, and nothing may come to lie on it. */
function insistOn(version: string): void {
  reaction(
    () => navigator.top?.name !== updateDialog.name,
    (isElsewhere) => {
      if (isElsewhere) updateDialog.openAlone({ version, isForced: true })
    },
    { fireImmediately: true },
  )
}
