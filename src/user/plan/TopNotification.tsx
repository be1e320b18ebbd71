import { type AnimationEvent, useState } from 'react'
import { S } from '../../l10n/S'
import { useDrag } from '../../ui/gestures/useDrag'
import type { CreditsOrigin } from './OverlayClaimCreditsManager'
import styles from './TopNotification.module.css'

interface Props {
  credits: string
  origin: CreditsOrigin
  onGone: () => void
}

/** Slides in, stays for three seconds or until it is tapped or pushed up, and slides out. */
export function TopNotification({ credits, origin, onGone }: Props) {
  /** Until then a finger means what lies beneath: it was on its way there before there was a banner. */
  const [hasCome, setCome] = useState(false)
  const [isPushed, setPushed] = useState(false)
  const attach = useDrag({ accepts: ({ y }) => y < -1, move: () => setPushed(true) }, { holdsScroll: true })

  const text =
    origin === 'invitation'
      ? S.current.referralRewardPointsFromAFriendCountHaveBeenCredited(credits)
      : S.current.youveEarnedCountDailyLoginRewards(credits)
  const [before, after] = text.includes(credits) ? text.split(credits) : []
  const animationEnded = ({ animationName }: AnimationEvent) => {
    if (animationName === styles.come) setCome(true)
    else onGone()
  }
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: it goes by itself, too
    <div
      ref={attach}
      className={`${styles.banner} ${hasCome ? styles.here : ''} ${isPushed ? styles.pushed : ''}`}
      role="status"
      onAnimationEnd={animationEnded}
      onClick={() => setPushed(true)}
    >
      <p>
        <span>
          🎉 {before}
          <strong>{credits}</strong>
          {after}
        </span>
      </p>
    </div>
  )
}
