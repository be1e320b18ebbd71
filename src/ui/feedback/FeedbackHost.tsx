import styles from './FeedbackHost.module.css'
import { FloatToastView } from './FloatToastView'
import { LoadingView } from './LoadingView'
import { SnackBarView } from './SnackBarView'

/** What lies over all pages and dialogs, within the phone's column. Lets taps through where it is empty. */
export function FeedbackHost() {
  return (
    <div className={styles.host}>
      <LoadingView />
      <FloatToastView />
      <SnackBarView />
    </div>
  )
}
