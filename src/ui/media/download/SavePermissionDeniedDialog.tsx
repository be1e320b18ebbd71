import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { browserPermissions } from '../../../platform/permissions/browserPermissions'
import { ConfirmationDialog } from '../../dialogs/ConfirmationDialog'

export function SavePermissionDeniedDialog() {
  return (
    <ConfirmationDialog
      title=""
      content={S.current.weNeedAccessToSaveDownloadedImagesOrVideosToYourPhotoLibrary}
      cancelText={S.current.cancel}
      confirmText={S.current.setNow}
      onCancel={() => navigator.pop()}
      onConfirm={() => void browserPermissions.openSettings()}
    />
  )
}
