import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { showFailToast } from '../../../core/feedback/toastUtil'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { updateServiceWorker } from '../../../platform/serviceWorker/updateServiceWorker'
import { svgUrl } from '../../pictures/svgUrl'
import { CustomButton } from '../../widgets/CustomButton'
import { Spinner } from '../../widgets/Spinner'
import { SvgIcon } from '../../widgets/SvgIcon'
import { DialogButtons, dialogButtonProps } from '../DialogButtons'
import { DialogPage } from '../DialogPage'
import styles from './UpdateInfoDialog.module.css'

interface Props {
  version: string
  /** The app can't be used without the update, so the dialog can't be closed. */
  isForced: boolean
}

/** Announces a new version and installs it. */
export const UpdateInfoDialog = observer(function UpdateInfoDialog({ version, isForced }: Props) {
  const [isUpdating, setUpdating] = useState(false)
  const update = async () => {
    setUpdating(true)
    try {
      await updateServiceWorker()
      location.reload()
    } catch {
      showFailToast(S.current.updateFailedPleaseTryAgainLater)
      setUpdating(false)
    }
  }
  const close = () => navigator.pop()
  const [before, after] = S.current.versionIsNowAvailable(version).split(version, 2)
  return (
    <DialogPage onOutsideTap={() => {}}>
      <div className={styles.cards}>
        <header className={styles.head} style={{ backgroundImage: `url("${svgUrl('bg_update')}")` }}>
          <h2>{S.current.appUpdate}</h2>
          <img src={svgUrl('icon_update')} alt="" />
        </header>
        <main className={styles.info} style={{ backgroundImage: `url("${svgUrl('bg_update_info')}")` }}>
          <h3>
            {before}
            <strong>{version}</strong>
            {after}
          </h3>
          <p>{S.current.pleaseUpdateToTheLatestVersionForNewFeaturesAndImprovements}</p>
          <DialogButtons>
            {!isForced && (
              <CustomButton {...dialogButtonProps.cancel} onPressed={close}>
                {S.current.notNow}
              </CustomButton>
            )}
            <CustomButton
              {...dialogButtonProps.confirm}
              onPressed={isUpdating ? undefined : () => void update()}
            >
              {S.current.update}
              {isUpdating && <Spinner size={16} />}
            </CustomButton>
          </DialogButtons>
        </main>
        {!isForced && (
          <button type="button" className={styles.close} aria-label={S.current.close} onClick={close}>
            <SvgIcon name="icon_dialog_close" size={32} />
          </button>
        )}
      </div>
    </DialogPage>
  )
})
