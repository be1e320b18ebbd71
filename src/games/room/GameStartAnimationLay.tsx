import { useState } from 'react'
import { S } from '../../l10n/S'
import { svgUrl } from '../../ui/pictures/svgUrl'
import styles from './GameStartAnimationLay.module.css'

let countdownCount = 0

/** Counts down to the first scene. Pictures of one address move together, so that each countdown has its own. */
export function GameStartAnimationLay() {
  const [address] = useState(() => `${svgUrl('count_down')}?${++countdownCount}`)
  return (
    <div className={styles.countdown}>
      <img src={address} alt="" />
      <p>{S.current.gameStartingSoon}</p>
    </div>
  )
}
