import { observer } from 'mobx-react-lite'
import { topBanner } from '../../core/feedback/topBanner'
import { CommonErrorWidget } from '../widgets/CommonErrorWidget'
import { FloatToastView } from './FloatToastView'
import styles from './GlobalOverlays.module.css'
import { LoadingView } from './LoadingView'
import { ProgressPopupView } from './ProgressPopupView'
import { SnackBarView } from './SnackBarView'

/** Overlays above all pages and dialogs. Taps on empty areas go through to the page. */
export function GlobalOverlays() {
  return (
    <div className={styles.host}>
      <ProgressPopupView />
      <LoadingView />
      <FloatToastView />
      <SnackBarView />
      <TopBanner />
    </div>
  )
}

const TopBanner = observer(function TopBanner() {
  const view = topBanner.get()
  return <CommonErrorWidget resetKey={view}>{view}</CommonErrorWidget>
})
