import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { Spinner } from '../../ui/widgets/Spinner'
import styles from './FormButtons.module.css'

interface Props {
  onBack: () => void
  submitText: string
  /** Dimmed otherwise, but still there to be tapped. */
  isReady: boolean
  isBusy?: boolean
  /** The way on takes two thirds of the row. */
  isWide?: boolean
}

/** The way back and the way on, below a form's fields. */
export const FormButtons = observer(function FormButtons({
  onBack,
  submitText,
  isReady,
  isBusy,
  isWide,
}: Props) {
  return (
    <div className={`${styles.buttons} ${isWide ? styles.wide : ''}`}>
      <button type="button" className={styles.back} onClick={onBack}>
        {S.current.back}
      </button>
      <button type="submit" className={styles.submit} aria-disabled={!isReady}>
        {isBusy ? <Spinner size={20} /> : submitText}
      </button>
    </div>
  )
})
