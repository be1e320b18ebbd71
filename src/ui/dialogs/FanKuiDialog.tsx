/*
 * Shows a feedback form with a text field, four reasons to choose from and a submit button. The
 * text and the selected reason live in the state of the dialog, and are gone once it's closed.
 * Submitting triggers the feedback request through `FeedbackLogic` and pops the page, while the
 * close button and a tap outside pop it without a request.
 */
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { GradientBorderContainer } from '../widgets/boxes/GradientBorderContainer'
import { CustomButton } from '../widgets/CustomButton'
import { EditText } from '../widgets/EditText'
import { SvgIcon } from '../widgets/SvgIcon'
import { TapHigh } from '../widgets/TapHigh'
import { glassBorderGradient } from './CommonDialogBgView'
import { DialogButtons, dialogButtonProps } from './DialogButtons'
import { DialogPage } from './DialogPage'
import styles from './FanKuiDialog.module.css'
import { FeedbackLogic } from './FeedbackLogic'

/** Asks what was wrong with an answer. The endpoint takes neither the reason nor the text, so they aren't sent. */
export const FanKuiDialog = observer(function FanKuiDialog() {
  // Index into `reasons`, or undefined until the user picks one. Another tap on the selected
  // reason keeps it, so the selection can change but not be cleared.
  const [selectedIndex, setSelectedIndex] = useState<number>()
  const [text, setText] = useState('')
  // Read while rendering and not when the module loads, because the strings have to be loaded
  // first. The labels also serve as React keys, so they must differ from each other in every
  // language.
  const reasons = [S.current.inaccurate, S.current.outOfDate, S.current.harmful, S.current.thisIsntHelpful]
  // Works without a reason or a text, as neither is checked.
  const submit = () => {
    // Not awaited, so the dialog closes at once, whatever becomes of the request.
    void locator.put(FeedbackLogic, () => new FeedbackLogic()).feedback()
    navigator.pop()
  }
  // In the button row, the empty `span` takes the place that the cancel button has in other
  // dialogs. The close button is outside the card because the card clips its content.
  return (
    <DialogPage backdropBlur={5}>
      <GradientBorderContainer
        className={styles.card}
        strokeWidth={1}
        gradients={[glassBorderGradient]}
        borderRadius={12}
        isClipped
      >
        <section className={styles.content}>
          <h2>{S.current.helpUsImprove}</h2>
          <p>{S.current.provideAdditionalFeedbackOnThisAnswer}</p>
          <EditText
            className={styles.field}
            value={text}
            onChanged={setText}
            hintText={S.current.writeSomething}
          />
          <div role="radiogroup">
            {reasons.map((label, index) => (
              <TapHigh
                key={label}
                role="radio"
                aria-checked={index === selectedIndex}
                className={styles.reason}
                onTap={() => setSelectedIndex(index)}
              >
                {label}
                {index === selectedIndex ? (
                  <SvgIcon name="ic_select_yes" size={16} color="#5e57fe" />
                ) : (
                  <SvgIcon name="ic_select_no" size={16} color="#fff" />
                )}
              </TapHigh>
            ))}
          </div>
          <DialogButtons>
            <span />
            <CustomButton {...dialogButtonProps.confirm} onPressed={submit}>
              {S.current.submit}
            </CustomButton>
          </DialogButtons>
        </section>
      </GradientBorderContainer>
      <TapHigh className={styles.close} aria-label={S.current.close} onTap={() => navigator.pop()}>
        <SvgIcon name="ic_feedback_close" size={24} />
      </TapHigh>
    </DialogPage>
  )
})
