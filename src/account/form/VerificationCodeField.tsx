import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { ResendCountdown } from '../credentials/ResendCountdown'
import { TextField } from './TextField'
import styles from './VerificationCodeField.module.css'

interface Props {
  value: string
  onChanged: (text: string) => void
  countdown: ResendCountdown
  /** The email address is valid. */
  canSend: boolean
  onSend: () => void
  enterKeyHint?: 'next' | 'go'
}

/** Text field for a verification code, with the button that sends one by email. */
export const VerificationCodeField = observer(function VerificationCodeField({
  countdown,
  canSend,
  onSend,
  ...field
}: Props) {
  const sendButton = (
    <button
      type="button"
      className={styles.send}
      aria-disabled={!canSend || countdown.isRunning}
      onClick={onSend}
    >
      {countdown.buttonLabel}
    </button>
  )
  return (
    <TextField
      icon="icon_code"
      label={S.current.verificationCode}
      placeholder={S.current.verificationCode}
      name="code"
      autoComplete="one-time-code"
      trailing={sendButton}
      {...field}
    />
  )
})
