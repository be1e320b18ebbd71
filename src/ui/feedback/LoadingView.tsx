import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { RotatingLoadingImage } from '../widgets/images/RotatingLoadingImage'
import { PictureIcon } from '../widgets/PictureIcon'
import { Spinner } from '../widgets/Spinner'
import styles from './LoadingView.module.css'

export const LoadingView = observer(function LoadingView() {
  const { loadStayType } = LoadingUtil
  return loadStayType === undefined ? null : <Cover type={loadStayType} />
})

function Cover({ type }: { type: number }) {
  useEffect(holdKeys, [])
  return (
    <div className={styles.cover} role="progressbar" aria-busy>
      <div className={styles.square}>{indicator(type)}</div>
    </div>
  )
}

/** The keyboard stays open beneath, and its enter key would send a form once more. Returns the way to let go. */
function holdKeys(): () => void {
  const end = new AbortController()
  const hold = (event: Event) => {
    event.preventDefault()
    event.stopPropagation()
  }
  document.addEventListener('keydown', hold, { capture: true, signal: end.signal })
  return () => end.abort()
}

function indicator(loadStayType: number) {
  if (loadStayType === 1) return <PictureIcon name="page_loading" size={50} />
  if (loadStayType === 2) return <RotatingLoadingImage name="icon_load" size={50} />
  if (loadStayType === 3) return <Spinner size={30} />
  if (loadStayType === 4) return <PictureIcon name="create_game" size={50} />
  return null
}
