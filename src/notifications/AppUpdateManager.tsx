/*
 * Compares the running version with the latest one through the back end, and pushes a dialog if an
 * update exists. The user either reloads the page or closes the dialog.
 */
import { ask } from '../core/api/ask'
import { navigator } from '../core/navigator/Navigator'
import { S } from '../l10n/S'
import { getLatestVersion } from '../model/releaseCalls'
import { packageInfo } from '../platform/package/packageInfo'
import { MessageDialog } from '../ui/dialogs/MessageDialog'

export const AppUpdateManager = {
  /** Offers the newer version, if there is one. */
  async checkForUpdate(): Promise<void> {
    const { answer } = await ask(getLatestVersion, { current_version: packageInfo.version })
    // Without an answer, the check ends quietly, as if there were no update.
    if (!answer?.has_new_version) return
    void navigator.push({
      name: '/UpdateInfoDialog',
      kind: 'dialog',
      // The texts are looked up inside `render`, so they are taken from `S.current` at each
      // rendering, not when the dialog is pushed.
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
