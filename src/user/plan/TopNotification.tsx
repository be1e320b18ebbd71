import { type AnimationEvent, useState } from 'react'
import { S } from '../../l10n/S'
import { useDrag } from '../../ui/gestures/useDrag'
import type { CreditsSource } from './OverlayClaimCreditsManager'
import styles from './TopNotification.module.css'

interface Props {
  credits: string
  source: CreditsSource
  onDismissed: () => void
}

/** Slides in, and slides out after three seconds, on a tap or on a swipe up. */
export function TopNotification({ credits, source, onDismissed }: Props) {
  /** Until the banner has slid in, taps go to the page below, because that's what the user meant. */
  const [hasSlidIn, setSlidIn] = useState(false)
  const [isDismissed, setDismissed] = useState(false)
  const attach = useDrag(
    { acceptsDirection: ({ y }) => y < -1, onMove: () => setDismissed(true) },
    { preventsScroll: true },
  )

  const text =
    source === 'invitation'
      ? S.current.referralRewardPointsFromAFriendCountHaveBeenCredited(credits)
      : S.current.youveEarnedCountDailyLoginRewards(credits)
  const [before, after] = text.includes(credits) ? text.split(credits) : []
  const handleAnimationEnd = ({ animationName }: AnimationEvent) => {
    if (animationName === styles.come) setSlidIn(true)
    else onDismissed()
  }
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: it also disappears by itself
    <div
      ref={attach}
      className={`${styles.banner} ${hasSlidIn ? styles.tappable : ''} ${isDismissed ? styles.dismissed : ''}`}
      role="status"
      onAnimationEnd={handleAnimationEnd}
      onClick={() => setDismissed(true)}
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
