import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { Spinner } from '../../ui/widgets/Spinner'
import styles from './FormButtons.module.css'

interface Props {
  onBack: () => void
  submitText: string
  /** Dimmed otherwise, but still there to be tapped. */
  canSubmit: boolean
  isSubmitting?: boolean
  /** The way on takes two thirds of the row. */
  isSubmitWide?: boolean
}

/** The way back and the way on, below a form's fields. */
export const FormButtons = observer(function FormButtons({
  onBack,
  submitText,
  canSubmit,
  isSubmitting,
  isSubmitWide,
}: Props) {
  return (
    <div className={`${styles.buttons} ${isSubmitWide ? styles.wide : ''}`}>
      <button type="button" className={styles.back} onClick={onBack}>
        {S.current.back}
      </button>
      <button type="submit" className={styles.submit} aria-disabled={!canSubmit}>
        {isSubmitting ? <Spinner size={20} /> : submitText}
      </button>
    </div>
  )
})
