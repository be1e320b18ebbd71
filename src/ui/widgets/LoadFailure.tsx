import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { svgUrl } from '../pictures/svgUrl'
import { useRetryWhenOnline } from '../screen/useRetryWhenOnline'
import { CustomButton } from './CustomButton'
import styles from './LoadFailure.module.css'

/** Error message with a retry button. Retries by itself when the network is back. */
export const LoadFailure = observer(function LoadFailure({ onRetry }: { onRetry: () => void }) {
  useRetryWhenOnline(onRetry)
  return (
    <div className={styles.failure}>
      <img src={svgUrl('ic_empty')} alt="" />
      <p>{S.current.contentFailedToLoad}</p>
      <CustomButton type="outlined" onPressed={onRetry}>
        {S.current.retry}
      </CustomButton>
    </div>
  )
})
