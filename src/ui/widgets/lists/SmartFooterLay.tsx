/*
 * Shows at the end of a list whether more can follow: an arrow, a spinner, an end text or an
 * error. The state comes from the caller, and none is kept here. Only in the failed state does the
 * footer pass on a tap, and the same callback goes to the hook for retrying.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../../l10n/S'
import { useRetryWhenOnline } from '../../screen/useRetryWhenOnline'
import { Spinner } from '../Spinner'
import { TapHigh } from '../TapHigh'
import styles from './SmartFooterLay.module.css'

export type FooterState = 'idle' | 'loading' | 'noMore' | 'failed'

interface Props {
  state: FooterState
  endText?: string | undefined
  onRetry?: () => void
}

/** Footer of a list with infinite scrolling. */
export const SmartFooterLay = observer(function SmartFooterLay({ state, endText, onRetry }: Props) {
  // Undefined in the other states, so that a tap during a load can't request another one. Without
  // `onRetry`, the failed footer shows its message but no retry label.
  const retry = state === 'failed' ? onRetry : undefined
  useRetryWhenOnline(retry)
  return (
    <TapHigh className={styles.footer} onTap={retry}>
      {state === 'idle' && (
        <svg viewBox="0 0 24 24" aria-hidden>
          <path d="M12 19V5M6 11l6-6 6 6" />
        </svg>
      )}
      {state === 'loading' && <Spinner size={18} color="#9e9e9e" />}
      {state === 'noMore' && (endText ?? S.current.youveReachedTheEnd)}
      {state === 'failed' && (
        <>
          <svg viewBox="0 0 24 24" aria-hidden>
            <circle cx="12" cy="12" r="9" />
            <path d="M12 7.5v5.5M12 16.4v.1" />
          </svg>
          {S.current.contentFailedToLoad}
          {retry && <span className={styles.retry}>{S.current.retry}</span>}
        </>
      )}
    </TapHigh>
  )
})
