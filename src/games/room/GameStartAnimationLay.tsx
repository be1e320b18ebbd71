import { useState } from 'react'
import { S } from '../../l10n/S'
import { svgUrl } from '../../ui/pictures/svgUrl'
import styles from './GameStartAnimationLay.module.css'

let countdownCount = 0

/** Countdown before a game starts. Each has a unique URL, because browsers sync animated images with the same URL. */
export function GameStartAnimationLay() {
  const [url] = useState(() => `${svgUrl('count_down')}?${++countdownCount}`)
  return (
    <div className={styles.countdown}>
      <img src={url} alt="" />
      <p>{S.current.gameStartingSoon}</p>
    </div>
  )
}
