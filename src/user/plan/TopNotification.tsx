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

/** Slides in, stays for three seconds or until it is tapped or pushed up, and slides out. */
export function TopNotification({ credits, source, onDismissed }: Props) {
  /** Until then a finger means what lies beneath: it was on its way there before there was a banner. */
  const [hasCome, setCome] = useState(false)
  const [isPushed, setPushed] = useState(false)
  const attach = useDrag(
    { acceptsDirection: ({ y }) => y < -1, onMove: () => setPushed(true) },
    { preventsScroll: true },
  )

  const text =
    source === 'invitation'
      ? S.current.referralRewardPointsFromAFriendCountHaveBeenCredited(credits)
      : S.current.youveEarnedCountDailyLoginRewards(credits)
  const [before, after] = text.includes(credits) ? text.split(credits) : []
  const animationEnded = ({ animationName }: AnimationEvent) => {
    if (animationName === styles.come) setCome(true)
    else onDismissed()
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
