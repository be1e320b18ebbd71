/*
 * Explains teen mode and leads to the passcode page, passing on whether it is to be turned on or
 * off. The change itself happens there; this page watches `TeenModeLogic` and closes both pages
 * once the state asked for is reached.
 */
import { when } from 'mobx'
import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TeenModeLogic } from '../../user/TeenModeLogic'
import { teenModePage, teenModePasscodePage } from '../pages'
import styles from './TeenModePage.module.css'

export const TeenModePage = observer(function TeenModePage({ isTurningOn }: { isTurningOn: boolean }) {
  // Closes both pages once teen mode has been turned on or off, here or in another tab.
  useEffect(() => {
    const logic = locator.put(TeenModeLogic, () => new TeenModeLogic())
    // `when` runs its effect at most once, and right away if the state already matches. It returns
    // a disposer, which the effect hands to React, so the watch ends when the page is removed or
    // `isTurningOn` changes.
    return when(
      () => logic.isOpen === isTurningOn,
      () => {
        teenModePasscodePage.close()
        teenModePage.close()
      },
    )
  }, [isTurningOn])
  // The texts also serve as the list's keys, so they have to differ from each other.
  const notes = [
    S.current.inTeenModeUserInputAndAiOutputWillBeSubjectToStricterFiltering,
    S.current.someFunctionsAreRestrictedGameFunctionsAreUnavailable,
    isTurningOn
      ? S.current.pleaseSetAPasswordToEnableTeenMode
      : S.current.toDisableTeenModePleaseUseThePasswordBelow,
  ]
  return (
    <div className={styles.page}>
      <ComAppBar title="" />
      <div>
        <img src={svgUrl('teen_Mode')} alt="" />
        <h1>{S.current.teenModeIsNowAvailable}</h1>
        <ul>
          {notes.map((note) => (
            <li key={note}>
              <SvgIcon name="teen_star" size={20} />
              {note}
            </li>
          ))}
        </ul>
      </div>
      <p className={styles.hint}>{S.current.teenModeCanBeFoundInTheSettingsOption}</p>
      <CustomButton type="primary" onPressed={() => void teenModePasscodePage.open({ isTurningOn })}>
        {S.current.settingTeenMode}
      </CustomButton>
    </div>
  )
})
