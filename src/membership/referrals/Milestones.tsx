/*
 * Draws one list item per milestone from data that is already computed, without loading or
 * calculating anything itself. `progress` is a fraction from 0 to 1 that drives both the bar and
 * the lock.
 */
import { observer } from 'mobx-react-lite'
import { S } from '../../l10n/S'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import type { CumulativeCreditsModel } from '../InvitationCenterLogic'
import styles from './Milestones.module.css'

/** Progress towards each reward. Three fit on the screen, the others can be reached by scrolling sideways. */
export const Milestones = observer(function Milestones({
  milestones,
}: {
  milestones: CumulativeCreditsModel[]
}) {
  // A `progress` of 0.5 scales the bar to half its width and keeps the lock closed; only exactly 1
  // opens it. `count` is the key, so two milestones must not share it.
  return (
    <div className={styles.scroller}>
      <ol className={styles.strip}>
        {milestones.map(({ count, credits, progress }) => (
          <li key={count} data-reached={progress === 1}>
            <span className={styles.credits}>
              <SvgIcon name="invite_gift" size={18} />+{credits}
            </span>
            <i className={styles.progressLine}>
              <i style={{ transform: `scaleX(${progress})` }} />
            </i>
            <span className={styles.lock}>
              <SvgIcon name={progress === 1 ? 'unlock_blue' : 'lock_white'} size={16} />
            </span>
            <span>
              {count} {S.current.people}
            </span>
          </li>
        ))}
      </ol>
    </div>
  )
})
