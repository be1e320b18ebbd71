/*
 * Renders a fixed card with a heading and two hints, and neither takes props nor starts a retry
 * itself. Its one action is the close button, which calls `navigator.pop()`, so the dialog has to
 * be the navigator's top page when tapped. The texts are read from `S.current` during rendering,
 * inside `observer`.
 */
import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import { glassBorderGradient } from '../../ui/dialogs/CommonDialogBgView'
import { DialogPage } from '../../ui/dialogs/DialogPage'
import { GradientBorderContainer } from '../../ui/widgets/boxes/GradientBorderContainer'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import styles from './SpeechNotReadyDialog.module.css'

/** Tells the user what to try if speech recognition isn't ready yet. */
export const SpeechNotReadyDialog = observer(function SpeechNotReadyDialog() {
  // Each hint's text is also its React key, so the two translations must differ in every language.
  // The close button shows just an icon, so `aria-label` gives it its name.
  return (
    <DialogPage backdropBlur={2}>
      <TapHigh className={styles.close} aria-label={S.current.close} onTap={() => navigator.pop()}>
        <SvgIcon name="icon_dialog_close" size={24} />
      </TapHigh>
      <GradientBorderContainer
        strokeWidth={2}
        gradients={[glassBorderGradient]}
        borderRadius={21}
        width={300}
        isClipped
      >
        <section className={styles.card}>
          <h2>
            <SvgIcon name="icon_mic_on" size={40} />
            {S.current.serviceIsStillStarting}
          </h2>
          <p>{S.current.tryOneOfThese}</p>
          <ul>
            {[S.current.switchWifimobileDataAndRetry, S.current.reopenTheApp].map((hint) => (
              <li key={hint}>
                <SvgIcon name="ic_process_success" size={20} />
                {hint}
              </li>
            ))}
          </ul>
        </section>
      </GradientBorderContainer>
    </DialogPage>
  )
})
