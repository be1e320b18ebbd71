import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { picture } from '../pictures/picture'
import { useRetryOnline } from '../screen/useRetryOnline'
import styles from './ContentFailure.module.css'
import { CustomButton } from './CustomButton'

/** Fills the place of something that could not be had, and offers to try again. */
export const ContentFailure = observer(function ContentFailure({ onRetry }: { onRetry: () => void }) {
  useRetryOnline(onRetry)
  return (
    <div className={styles.failure}>
      <img src={picture('ic_empty')} alt="" />
      <p>{S.current.contentFailedToLoad}</p>
      <CustomButton type="outlined" onPressed={onRetry}>
        {S.current.retry}
      </CustomButton>
    </div>
  )
})
