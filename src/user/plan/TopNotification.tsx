import { type AnimationEvent, type MouseEvent, useState } from 'react'
import { S } from '../../l10n/S'
import { useDrag } from '../../ui/gestures/useDrag'
import type { CreditsOrigin } from './OverlayClaimCreditsManager'
import styles from './TopNotification.module.css'

interface Props {
  credits: string
  origin: CreditsOrigin
  onGone: () => void
}

/** Slides in, stays for three seconds or until it is pushed up, and slides out. */
export function TopNotification({ credits, origin, onGone }: Props) {
  const [isPushed, setPushed] = useState(false)
  const attach = useDrag({ accepts: ({ y }) => y < -1, move: () => setPushed(true) }, { holdsScroll: true })

  const text =
    origin === 'invitation'
      ? S.current.referralRewardPointsFromAFriendCountHaveBeenCredited(credits)
      : S.current.youveEarnedCountDailyLoginRewards(credits)
  const [before, after] = text.includes(credits) ? text.split(credits) : []
  const animationEnded = ({ animationName }: AnimationEvent) => {
    if (animationName === styles.go) onGone()
  }
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys reach what it covers
    <div
      ref={attach}
      className={`${styles.banner} ${isPushed ? styles.pushed : ''}`}
      role="status"
      onAnimationEnd={animationEnded}
      onClick={handOn}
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

/** It comes unasked, perhaps beneath a finger that means the buttons which it covers. */
function handOn({ clientX: x, clientY: y, currentTarget: banner }: MouseEvent): void {
  const beneath = document.elementsFromPoint(x, y).find((element) => !banner.contains(element))
  beneath?.dispatchEvent(
    new PointerEvent('click', { bubbles: true, cancelable: true, clientX: x, clientY: y }),
  )
}
