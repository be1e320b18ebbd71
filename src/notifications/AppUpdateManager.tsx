import { ApiProvider } from '../core/ApiProvider'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { S } from '../l10n/S'
import { packageInfo } from '../platform/package/packageInfo'
import { MessageDialog } from '../ui/dialogs/MessageDialog'

export const AppUpdateManager = {
  /** Offers the newer version, if there is one. */
  async checkForUpdate(): Promise<void> {
    const query = { current_version: packageInfo.version }
    const { status, body } = await locator.find(ApiProvider).get('/api/version/check', { query })
    if (status !== 200 || body?.has_new_version !== true) return
    void navigator.push({
      name: '/UpdateInfoDialog',
      kind: 'dialog',
      render: () => (
        <MessageDialog
          title={S.current.appUpdate}
          isTitleCenter
          content={S.current.pleaseUpdateToTheLatestVersionForNewFeaturesAndImprovements}
          leftText={S.current.notNow}
          rightText={S.current.update}
          onLeft={() => navigator.pop()}
          onRight={() => location.reload()}
        />
      ),
    })
  },
}
