import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import type { ResendCountdown } from '../credentials/ResendCountdown'
import styles from './CodeField.module.css'
import { TextField } from './TextField'

interface Props {
  value: string
  onChanged: (text: string) => void
  countdown: ResendCountdown
  /** There is an address to send a code to. */
  canSend: boolean
  onSend: () => void
  enterKeyHint?: 'next' | 'go'
}

/** For the code that was mailed, with the button that sends one. */
export const CodeField = observer(function CodeField({ countdown, canSend, onSend, ...field }: Props) {
  const send = (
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
      trailing={send}
      {...field}
    />
  )
})
