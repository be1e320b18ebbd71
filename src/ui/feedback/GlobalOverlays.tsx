import { observer } from 'mobx-react-lite'
import { topOverlay } from '../../core/feedback/topOverlay'
import { CommonErrorWidget } from '../widgets/CommonErrorWidget'
import { FloatToastView } from './FloatToastView'
import styles from './GlobalOverlays.module.css'
import { LoadingIndicatorView } from './LoadingIndicatorView'
import { LoadingView } from './LoadingView'
import { SnackBarView } from './SnackBarView'

/** What lies over all pages and dialogs, within the phone's column. Lets taps through where it is empty. */
export function GlobalOverlays() {
  return (
    <div className={styles.host}>
      <LoadingIndicatorView />
      <LoadingView />
      <FloatToastView />
      <SnackBarView />
      <TopOverlay />
    </div>
  )
}

const TopOverlay = observer(function TopOverlay() {
  const view = topOverlay.get()
  return <CommonErrorWidget resetKey={view}>{view}</CommonErrorWidget>
})
