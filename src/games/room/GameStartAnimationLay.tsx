import { useState } from 'react'
import { S } from '../../l10n/S'
import { picture } from '../../ui/pictures/picture'
import styles from './GameStartAnimationLay.module.css'

let shown = 0

/** Counts down to the first scene. Pictures of one address move together, so that each countdown has its own. */
export function GameStartAnimationLay() {
  const [address] = useState(() => `${picture('count_down')}?${++shown}`)
  return (
    <div className={styles.countdown}>
      <img src={address} alt="" />
      <p>{S.current.gameStartingSoon}</p>
    </div>
  )
}
