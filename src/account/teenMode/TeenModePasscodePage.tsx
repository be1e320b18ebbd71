/*
 * Takes a passcode of digits and hands it to `TeenModeLogic`, which decides whether teen mode
 * changes. The form and the button both go through `submit`, which throttles `confirm`. On success
 * this page only shows a toast; closing it is left to the teen mode page, which watches the same
 * state.
 */
import { observer } from 'mobx-react-lite'
import { type FormEvent, useRef, useState } from 'react'
import { ThrottleUtils } from '../../core/feedback/ThrottleUtils'
import { showFailToast, showSuccessToast } from '../../core/feedback/toastUtil'
import { locator } from '../../core/ServiceLocator'
import { S } from '../../l10n/S'
import { ComAppBar } from '../../ui/widgets/ComAppBar'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { TeenModeLogic } from '../../user/TeenModeLogic'
import styles from './TeenModePage.module.css'

/**
 * Limits the input and sets the number of boxes drawn for it.
 */
const passcodeLength = 4

/** Asks for a new passcode to turn teen mode on, or for the current one to turn it off. */
export const TeenModePasscodePage = observer(function TeenModePasscodePage({
  isTurningOn,
}: {
  isTurningOn: boolean
}) {
  // The initializer makes the lookup run when the page mounts and not at every render.
  const [logic] = useState(() => locator.put(TeenModeLogic, () => new TeenModeLogic()))
  // Holds digits only, at most four: typing "12a345" becomes "12345" and then "1234". With "12",
  // boxes 0 and 1 are filled and box 2 is marked as next; with four digits no box is next.
  const [code, setCode] = useState('')
  const field = useRef<HTMLInputElement>(null)

  const confirm = () => {
    if (logic.setIsOpenTeenMode(isTurningOn, code)) {
      showSuccessToast(isTurningOn ? S.current.teenModeIsEnabled : S.current.teenModeIsDisabled)
    } else if (!isTurningOn) {
      // A refused passcode is cleared and the field focused again, so the user can retype it at
      // once.
      setCode('')
      field.current?.focus()
      showFailToast(S.current.incorrectPassword)
    }
  }
  const submit = (event?: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew. The button
    // calls `submit` without an event, hence the optional parameter.
    event?.preventDefault()
    ThrottleUtils.throttle(confirm, 'TeenModeSetPasswordPage')
  }
  return (
    <div className={styles.page}>
      <ComAppBar title="" />
      <form className={styles.form} onSubmit={submit}>
        <h1>{isTurningOn ? S.current.setPassword : S.current.confirmPassword}</h1>
        <p>
          {isTurningOn
            ? S.current.onlyForDisablingTeenMode
            : S.current.enterTheCorrectPasswordToDisableTeenMode}
        </p>
        <label className={styles.pin}>
          <input
            ref={field}
            value={code}
            onChange={({ currentTarget }) =>
              setCode(currentTarget.value.replace(/[^0-9]/g, '').slice(0, passcodeLength))
            }
            // biome-ignore lint/a11y/noAutofocus: the page has no other purpose
            autoFocus
            inputMode="numeric"
            autoComplete="off"
            aria-label={isTurningOn ? S.current.setPassword : S.current.confirmPassword}
          />
          {Array.from({ length: passcodeLength }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: digits are identified by their position
            <i key={index} data-filled={index < code.length} data-next={index === code.length} />
          ))}
        </label>
        <CustomButton
          type="primary"
          className={code.length < passcodeLength ? styles.waiting : ''}
          onPressed={() => submit()}
        >
          {S.current.confirm}
        </CustomButton>
      </form>
    </div>
  )
})
