/*
 * Shows a card that either offers teen mode or says that it is on, depending on `status`. The link
 * closes the dialog and opens the teen mode page for the matching direction, while the button
 * below only closes the dialog.
 */
import { observer } from 'mobx-react-lite'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { TeenModeStatus } from '../../routes/pages'
import { DialogPage } from '../../ui/dialogs/DialogPage'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { teenModePage } from '../pages'
import styles from './TeenModeDialog.module.css'

export const TeenModeDialog = observer(function TeenModeDialog({ status }: { status: TeenModeStatus }) {
  // Any status other than 'enable' gets the texts for teen mode being on, and its link leads to
  // turning it off.
  const isOffer = status === 'enable'
  const openPage = () => {
    // The dialog is popped before the page is opened, so that the pop meets the dialog and not the
    // new page.
    navigator.pop()
    void teenModePage.open({ isTurningOn: isOffer })
  }
  return (
    <DialogPage>
      <section className={styles.card}>
        <img src={svgUrl('teen_Mode')} alt="" />
        <h2>{S.current.teenMode}</h2>
        <p>
          {isOffer
            ? S.current
                .toProtectTheHealthyDevelopmentOfMinorsWeHaveSpeciallyIntroducedTeenModeSomeFunctionsMayNotWorkProperlyInThisModeGuardiansAreRequestedToActivelySelectAndSetAPassword
            : S.current.youHaveEnabledTeenModeAndGameContentIsCurrentlyUnavailable}
        </p>
        <button type="button" className={styles.link} onClick={openPage}>
          <span>{isOffer ? S.current.settingTeenMode : S.current.turnOffTeenMode}</span>
          <SvgIcon name="teenMode_rightArrow" size={16} />
        </button>
        <CustomButton type="primary" onPressed={() => navigator.pop()}>
          {S.current.gotIt}
        </CustomButton>
      </section>
    </DialogPage>
  )
})
