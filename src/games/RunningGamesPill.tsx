import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { S } from '../l10n/S'
import { SvgIcon } from '../ui/widgets/SvgIcon'
import { TapHigh } from '../ui/widgets/TapHigh'
import type { GameJoinLogic } from './GameJoinLogic'
import { runningGamesPage } from './pages'
import styles from './RunningGamesPill.module.css'

/** Button above a conversation that opens the list of games running in its group. Hidden if there are none. */
export const RunningGamesPill = observer(function RunningGamesPill({ games }: { games: GameJoinLogic }) {
  const count = games.gameList.length
  // When the last game is over, close the list, or the user would return to an empty page.
  useEffect(() => {
    if (count === 0) runningGamesPage.close()
  }, [count])
  if (count === 0) return null
  return (
    <TapHigh className={styles.pill} onTap={() => void runningGamesPage.open({ games })}>
      <SvgIcon name="ic_game_tip" size={20} />
      <span>{S.current.xxGamesLiveNow(count)}</span>
      <SvgIcon name="ic_arrow_right" size={12} />
    </TapHigh>
  )
})
