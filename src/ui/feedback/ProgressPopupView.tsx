import { observer } from 'mobx-react-lite'
import { progressPopup } from '../../core/feedback/progressPopup'
import { Spinner } from '../widgets/Spinner'
import styles from './ProgressPopupView.module.css'

/** The small box of `progressPopup`, with a running action or its success. */
export const ProgressPopupView = observer(function ProgressPopupView() {
  const { text, isSuccess, isVisible } = progressPopup
  if (!isVisible) return null
  return (
    <div className={isSuccess ? styles.notice : styles.cover} role="status">
      <div className={styles.box}>
        {isSuccess ? (
          <svg viewBox="0 0 45 45" aria-hidden>
            <path d="m10 23 9 9 17-19" />
          </svg>
        ) : (
          <Spinner size={45} />
        )}
        {text}
      </div>
    </div>
  )
})
