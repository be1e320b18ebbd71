/*
 * Shows the form for a friend's code as a bottom sheet and leaves the state and the request to
 * `InvitationCodeLogic`. After a successful redemption the logic calls `close` with the code,
 * which becomes the result of `open`. A rejected code keeps the sheet open with an error under the
 * field.
 */
import { observer } from 'mobx-react-lite'
import { useId, useState } from 'react'
import { page } from '../../core/navigator/page'
import { S } from '../../l10n/S'
import { BottomSheet } from '../../ui/dialogs/BottomSheet'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { CustomButton } from '../../ui/widgets/CustomButton'
import { Spinner } from '../../ui/widgets/Spinner'
import styles from './InvitationCodeBottomSheet.module.css'
import { InvitationCodeLogic } from './InvitationCodeLogic'

/** Lets the user enter a friend's code. Resolves to the redeemed code. */
export const invitationCodeBottomSheet = page<object, string>(
  '/InvitationCodeBottomSheet',
  () => InvitationCodeBottomSheet,
  { kind: 'sheet' },
)

const InvitationCodeBottomSheet = observer(function InvitationCodeBottomSheet() {
  // Created anew each time the sheet is mounted, so no code or error remains from an earlier
  // attempt.
  const [logic] = useState(() => new InvitationCodeLogic(invitationCodeBottomSheet.close))
  const { code, error, isBusy, canConfirm } = logic
  const errorId = useId()
  // The field is read-only during the request, so it keeps showing the code that was sent. The
  // button stays primary meanwhile to show the spinner, but has no handler.
  return (
    <BottomSheet className={styles.sheet}>
      <form
        className={styles.form}
        onSubmit={(event) => {
          // Without this, the browser would submit the form itself and reload the page.
          // `onConfirm` returns at once if the code is empty or a request is running, so pressing
          // Enter repeatedly sends only one request.
          event.preventDefault()
          void logic.onConfirm()
        }}
      >
        <img src={svgUrl('invite_star')} alt="" />
        <h2>{S.current.inviteToGetCredits}</h2>
        <p>{S.current.pleaseEnterYourFriendsInvitationCodeToClaimYourReward}</p>
        <input
          className={styles.code}
          value={code}
          onChange={(event) => logic.onCodeChanged(event.target.value)}
          placeholder={S.current.yourInvitationCode}
          aria-label={S.current.invitationCode}
          aria-invalid={error !== ''}
          aria-describedby={errorId}
          readOnly={isBusy}
          autoComplete="off"
          autoCorrect="off"
          spellCheck={false}
          enterKeyHint="done"
        />
        <p className={styles.error} id={errorId} role="alert">
          {error}
        </p>
        <CustomButton
          type={canConfirm || isBusy ? 'primary' : 'disabled'}
          className={styles.confirm}
          onPressed={canConfirm ? () => void logic.onConfirm() : undefined}
        >
          {isBusy ? <Spinner size={20} /> : S.current.confirm}
        </CustomButton>
        <small>
          {S.current.thisInvitationCodeCannotBeChangedAfterSubmissionPleaseDoublecheckBeforeSubmitting}
        </small>
      </form>
    </BottomSheet>
  )
})
