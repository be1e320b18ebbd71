import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { S } from '../l10n/S'
import { gameCenter, groupChatGamePage } from '../routes/pages'
import { whenAtRest } from '../ui/screen/whenAtRest'
import { PictureIcon } from '../ui/widgets/PictureIcon'
import { TapHigh } from '../ui/widgets/TapHigh'
import styles from './GamesSection.module.css'
import { groupGameLogic } from './GroupGameLogic'
import { ComingGames, DoubleRowImageList } from './home/DoubleRowImageList'

/** Plots and characters above the conversations; while those are on their way, the place of a row. */
export const GamesSection = observer(function GamesSection({ isWaiting }: { isWaiting: boolean }) {
  // Whoever sees them may soon open one.
  useEffect(() => whenAtRest(() => groupChatGamePage.preload()), [])
  const { gamePages, areGamesComing } = groupGameLogic()
  return (
    <section className={styles.place} inert={!(gamePages.length || areGamesComing)}>
      <div className={styles.games}>
        <header className={styles.head}>
          <PictureIcon name="group_game_icon" size={22} />
          <h2>{S.current.plotsCharacters}</h2>
          <TapHigh className={styles.more} onTap={() => void gameCenter.open({})}>
            {S.current.more}
            <PictureIcon name="game_right_gray" size={14} />
          </TapHigh>
        </header>
        {isWaiting ? <ComingGames /> : <DoubleRowImageList />}
      </div>
    </section>
  )
})
