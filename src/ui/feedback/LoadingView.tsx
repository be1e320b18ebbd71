import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { LoadingUtil, LoadStayType } from '../../core/feedback/LoadingUtil'
import { RotatingLoadingImage } from '../widgets/images/RotatingLoadingImage'
import { Spinner } from '../widgets/Spinner'
import { SvgIcon } from '../widgets/SvgIcon'
import styles from './LoadingView.module.css'

/** The overlay of `LoadingUtil`, which blocks the page. */
export const LoadingView = observer(function LoadingView() {
  const { loadStayType } = LoadingUtil
  return loadStayType === undefined ? null : <LoadingOverlay type={loadStayType} />
})

function LoadingOverlay({ type }: { type: number }) {
  useEffect(blockKeyboard, [])
  return (
    <div className={styles.cover} role="progressbar" aria-busy>
      <div className={styles.square}>{loadingIcon(type)}</div>
    </div>
  )
}

/** Blocks the on-screen keyboard, whose Enter key could submit a form twice. Returns a function that unblocks it. */
function blockKeyboard(): () => void {
  const controller = new AbortController()
  const blockEvent = (event: Event) => {
    event.preventDefault()
    event.stopPropagation()
  }
  document.addEventListener('keydown', blockEvent, { capture: true, signal: controller.signal })
  return () => controller.abort()
}

function loadingIcon(loadStayType: number) {
  if (loadStayType === LoadStayType.page) return <SvgIcon name="page_loading" size={50} />
  if (loadStayType === LoadStayType.ring) return <RotatingLoadingImage name="icon_load" size={50} />
  if (loadStayType === LoadStayType.spinner) return <Spinner size={30} />
  if (loadStayType === LoadStayType.createGame) return <SvgIcon name="create_game" size={50} />
  return null
}
