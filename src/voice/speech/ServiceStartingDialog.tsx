/*
 * Shows a dialog with a title and two hints for the user to try: switching the network and
 * reopening the app. It takes no props and starts no retry itself; its close button only pops the
 * navigator.
 */
import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { glassEdge } from '../../ui/dialogs/CommonDialogBgView'
import { DialogPage } from '../../ui/dialogs/DialogPage'
import { GradientBorderContainer } from '../../ui/widgets/boxes/GradientBorderContainer'
import { PictureIcon } from '../../ui/widgets/PictureIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './ServiceStartingDialog.module.css'

/** Speech can't be recognised yet. Says what may help. */
export const ServiceStartingDialog = observer(function ServiceStartingDialog() {
  // `pop` isn't told which page to close, so the close button relies on this dialog being the top
  // one. The text of each hint is also its React key, so the two must differ in every language.
  return (
    <DialogPage blur={2}>
      <TapHigh className={styles.close} aria-label={S.current.close} onTap={() => navigator.pop()}>
        <PictureIcon name="icon_dialog_close" size={24} />
      </TapHigh>
      <GradientBorderContainer
        strokeWidth={2}
        gradients={[glassEdge]}
        borderRadius={21}
        width={300}
        isClipped
      >
        <section className={styles.card}>
          <h2>
            <PictureIcon name="icon_mic_on" size={40} />
            {S.current.serviceIsStillStarting}
          </h2>
          <p>{S.current.tryOneOfThese}</p>
          <ul>
            {[S.current.switchWifimobileDataAndRetry, S.current.reopenTheApp].map((hint) => (
              <li key={hint}>
                <PictureIcon name="ic_process_success" size={20} />
                {hint}
              </li>
            ))}
          </ul>
        </section>
      </GradientBorderContainer>
    </DialogPage>
  )
})
