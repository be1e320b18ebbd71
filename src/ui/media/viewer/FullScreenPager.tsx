/*
 * Shows a full-screen pager with a position counter, a close button and actions for the current
 * page. The index is kept here and passed down to `ZoomPager`, which reports page changes through
 * `setIndex`. Each change renders the counter, the actions and the `isInSight` flags again.
 */
import { observer } from 'mobx-react-lite'
import { type ReactNode, useState } from 'react'
import { navigator } from '../../../core/navigator/Navigator'
import { S } from '../../../l10n/S'
import { CommonIconWidget } from '../../widgets/images/CommonIconWidget'
import styles from './FullScreenPager.module.css'
import { ZoomPager } from './ZoomPager'

interface Props {
  count: number
  /**
   * Counts from 0, while the counter on the screen starts at 1: index 0 of 5 reads "1 / 5".
   */
  initialIndex: number
  /** The buttons below, for the picture in sight. */
  actions: (index: number) => ReactNode
  children: (page: number, isInSight: boolean) => ReactNode
}

/** Pictures that fill the screen, one at a time, with something to do with them. */
export const FullScreenPager = observer(function FullScreenPager(props: Props) {
  const { count, initialIndex, actions, children } = props
  // `initialIndex` is read on mount only, so changing it later doesn't turn the page.
  const [index, setIndex] = useState(initialIndex)
  return (
    <div className={styles.page}>
      <ZoomPager count={count} index={index} onIndexChange={setIndex} maxScale={() => 5}>
        {(page) => children(page, page === index)}
      </ZoomPager>
      <div className={styles.top}>
        {count > 1 && (
          <p>
            {index + 1} / {count}
          </p>
        )}
        <CommonIconWidget icon="ic_mine_close" label={S.current.close} onTap={() => navigator.pop()} />
      </div>
      <div className={styles.bottom}>{actions(index)}</div>
    </div>
  )
})
