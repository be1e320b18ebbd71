import { observer } from 'mobx-react-lite'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { PictureIcon } from '../widgets/PictureIcon'
import { Spinner } from '../widgets/Spinner'
import styles from './LoadingView.module.css'

export const LoadingView = observer(function LoadingView() {
  const { loadStayType } = LoadingUtil
  if (loadStayType === undefined) return null
  return (
    <div className={styles.cover} role="progressbar" aria-busy>
      <div className={styles.square}>{indicator(loadStayType)}</div>
    </div>
  )
})

function indicator(loadStayType: number) {
  if (loadStayType === 1) return <PictureIcon name="page_loading" size={50} />
  if (loadStayType === 2) return <PictureIcon name="icon_load" size={50} className={styles.turning} />
  if (loadStayType === 3) return <Spinner size={30} />
  if (loadStayType === 4) return <PictureIcon name="create_game" size={50} />
  return null
}
