import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { S } from '../l10n/S'
import { gameCatalogPage, gameRoomPage } from '../routes/pages'
import { whenIdleAndNotScrolling } from '../ui/screen/whenIdleAndNotScrolling'
import { SvgIcon } from '../ui/widgets/SvgIcon'
import { TapHigh } from '../ui/widgets/TapHigh'
import styles from './GamesSection.module.css'
import { groupGameLogic } from './GroupGameLogic'
import { DoubleRowImageList, GamesSkeleton } from './home/DoubleRowImageList'

/**
 * The games above the list of chats. Shows a skeleton while `isWaiting` for the number of chats, which decides how many
 * rows of games fit.
 */
export const GamesSection = observer(function GamesSection({ isWaiting }: { isWaiting: boolean }) {
  // The user may open a game next, so preload its page.
  useEffect(() => whenIdleAndNotScrolling(() => gameRoomPage.preload()), [])
  const { gamePages, isLoadingGames } = groupGameLogic()
  return (
    <section className={styles.place} inert={!(gamePages.length || isLoadingGames)}>
      <div className={styles.games}>
        <header className={styles.head}>
          <SvgIcon name="group_game_icon" size={22} />
          <h2>{S.current.plotsCharacters}</h2>
          <TapHigh className={styles.more} onTap={() => void gameCatalogPage.open({})}>
            {S.current.more}
            <SvgIcon name="game_right_gray" size={14} />
          </TapHigh>
        </header>
        {isWaiting ? <GamesSkeleton /> : <DoubleRowImageList />}
      </div>
    </section>
  )
})
