import { observer } from 'mobx-react-lite'
import { loadingIndicator } from '../../core/feedback/loadingIndicator'
import { Spinner } from '../widgets/Spinner'
import styles from './LoadingIndicatorView.module.css'

/** The small box of `loadingIndicator`, with a running action or its success. */
export const LoadingIndicatorView = observer(function LoadingIndicatorView() {
  const { text, isSuccess, isVisible } = loadingIndicator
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
