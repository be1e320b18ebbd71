import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { Spinner } from '../../ui/widgets/Spinner'
import styles from './FormButtons.module.css'

interface Props {
  onBack: () => void
  submitText: string
  /** If false, the submit button is dimmed, but can still be tapped. */
  canSubmit: boolean
  isSubmitting?: boolean
  /** The submit button takes two thirds of the row. */
  isSubmitWide?: boolean
}

/** The "Back" and submit buttons below a form. */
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
