/*
 * Asks the back end whether there is a newer version than the running one, and if so, offers it in
 * a dialog. Accepting reloads the page; declining just closes the dialog.
 */
import { ask } from '../core/api/ask'
import { navigator } from '../core/navigator/Navigator'
import { page } from '../core/navigator/page'
import { S } from '../l10n/S'
import { getLatestVersion } from '../model/releaseCalls'
import { packageInfo } from '../platform/package/packageInfo'
import { MessageDialog } from '../ui/dialogs/MessageDialog'

const updateDialog = page('/UpdateInfoDialog', () => MessageDialog, { kind: 'dialog' })

export const AppUpdateManager = {
  /** Offers the newer version, if there is one. */
  async checkForUpdate(): Promise<void> {
    const { answer } = await ask(getLatestVersion, { current_version: packageInfo.version })
    // No answer counts as no update, so nothing is shown. The dialog opened below isn't awaited,
    // so callers don't wait for the user's choice.
    if (!answer?.has_new_version) return
    void updateDialog.open({
      title: S.current.appUpdate,
      isTitleCenter: true,
      content: S.current.pleaseUpdateToTheLatestVersionForNewFeaturesAndImprovements,
      leftText: S.current.notNow,
      rightText: S.current.update,
      onLeft: () => navigator.pop(),
      onRight: () => location.reload(),
    })
  },
}
