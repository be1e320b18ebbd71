import { observer } from 'mobx-react-lite'
import { type TouchEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { storedChatListState } from '../../im/storedChatListState'
import type { GameListModel } from '../../model/game/GameListModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { GameLauncher } from '../../routes/GameLauncher'
import { gameCatalogPage } from '../../routes/pages'
import { designWidth, scaledLength } from '../../ui/look/scaledLength'
import { nextPaint } from '../../ui/screen/nextPaint'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { GameHomeAiItemLay, GameHomeItemLay } from '../catalog/GameCards'
import { groupGameLogic } from '../GroupGameLogic'
import styles from './DoubleRowImageList.module.css'

/** In design units, like the heights below. Three cards side by side fill the screen. */
const cardHeight = (designWidth - 48) / 3 / 0.7516
const [oneRowHeight, twoRowHeight] = [cardHeight + 6, 2 * cardHeight + 14]
/** With more chats than this, the games take up one row instead of two. */
const maxGroupsForTwoRows = 6
/** How far the last page has to be pulled to open the game catalog, in px. */
const pullThreshold = 20
/** How far the page moves per pixel that the finger moves. */
const pullResistance = 0.3

/** The games on the home page: two pages to swipe through. Pulling beyond the last one opens the game catalog. */
export const DoubleRowImageList = observer(function DoubleRowImageList() {
  const [logic] = useState(groupGameLogic)
  const pager = useRef<HTMLDivElement>(null)
  const [page, setPage] = useState(0)
  const [isPainted, setPainted] = useState(false)
  useEffect(() => void nextPaint().then(() => setPainted(true)), [])
  const agora = locator.maybeFind(AgoraLogic)
  const isSmallScreen = Math.min(screen.width, screen.height) < 360
  // Until the list of chats has loaded, count those it had the last time.
  const chatCount = agora
    ? agora.conversationList.length || storedChatListState.getTopGroupIds(agora.agoraUserId).length
    : 0
  const isDoubleRow = !isSmallScreen && chatCount <= maxGroupsForTwoRows
  const pages = logic.gamePages
  const pull = useOverscrollPull(pager, () => void gameCatalogPage.open({}))

  useLayoutEffect(() => {
    if (logic.isDoubleRow === isDoubleRow) return
    logic.isDoubleRow = isDoubleRow
    logic.handleGameList()
    pager.current?.scrollTo({ left: 0 })
  }, [logic, isDoubleRow])

  const handleScrollEnd = () => {
    const { scrollLeft, clientWidth } = pager.current!
    const visiblePage = Math.round(scrollLeft / clientWidth)
    if (visiblePage === page) return
    setPage(visiblePage)
    logic.handleGameList({ showGifIndex: visiblePage })
  }
  const openGame = (game: GameListModel) => GameLauncher.goToGameChat(AnalyticEvent.gameFromTazuri, game)
  const height = scaledLength(isDoubleRow || page > 0 ? twoRowHeight : oneRowHeight)
  const isPulled = pull.distance > 1
  const arrowAngle = pull.distance > pullThreshold ? 180 : 0
  const activeDot = isPulled ? pages.length : page
  return (
    <div className={styles.strip}>
      <div
        ref={pager}
        className={styles.pager}
        style={{ height, transform: `translateX(${-pull.distance}px)` }}
        data-pulled={isPulled || undefined}
        onScrollEnd={handleScrollEnd}
        {...pull.handlers}
      >
        {logic.isLoadingGames && <CardsSkeleton />}
        {pages.map((games, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the order of the pages never changes
          <div key={index} className={styles.page}>
            {/* The second page is off-screen, so the chats are rendered first. */}
            {(index === 0 || isPainted) &&
              games.map((game) => (
                <CommonErrorWidget key={game.gameId} resetKey={game}>
                  <StripCard game={game} onTap={() => openGame(game)} />
                </CommonErrorWidget>
              ))}
          </div>
        ))}
      </div>
      <span
        className={styles.arrow}
        style={{
          transform: `translateX(${-Math.min(pull.distance, 40)}px) rotate(${arrowAngle}deg)`,
        }}
      >
        <SvgIcon name="icon_more" size={20} />
      </span>
      <div className={styles.dots} aria-hidden>
        {[...pages, 'catalog'].map((_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the items are identical
          <i key={index} data-here={index === activeDot || undefined} />
        ))}
      </div>
    </div>
  )
})

/** Shown until it is known how many rows fit. */
export const GamesSkeleton = () => (
  <div className={styles.strip}>
    <div className={styles.pager} style={{ height: scaledLength(oneRowHeight) }}>
      <CardsSkeleton />
    </div>
  </div>
)

const CardsSkeleton = () => (
  <div className={styles.page} aria-hidden>
    {Array.from({ length: 6 }, (_, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the items are identical
      <div key={index}>
        <BuildShimmerContainer radius={8} />
      </div>
    ))}
  </div>
)

const StripCard = observer(function StripCard({ game, onTap }: { game: GameListModel; onTap: () => void }) {
  const Card = game.gameCategory === 'persona' ? GameHomeAiItemLay : GameHomeItemLay
  return (
    <Card
      name={game.gameName ?? ''}
      activityValue={game.gameActiveValue ?? 0}
      imageUrl={game.gameNewVersionListImage ?? ''}
      thumbnailUrl={game.gameThumbnail || (game.gameNewVersionListImageThumbnail ?? '')}
      canAnimate={game.isShowGameGifBg}
      onTap={onTap}
    />
  )
})

/** Tracks how far the user pulls beyond the last page. `onPulled` is called when they let go far enough. */
function useOverscrollPull(pager: React.RefObject<HTMLDivElement | null>, onPulled: () => void) {
  const [distance, setDistance] = useState(0)
  const startX = useRef<number>(undefined)
  const handleMove = ({ touches }: TouchEvent) => {
    const { scrollLeft, scrollWidth, clientWidth } = pager.current!
    const x = touches[0]!.clientX
    const isAtEnd = scrollLeft + clientWidth >= scrollWidth - 1
    if (!isAtEnd) startX.current = undefined
    else startX.current ??= x
    setDistance(startX.current === undefined ? 0 : Math.max(0, (startX.current - x) * pullResistance))
  }
  const handleEnd = () => {
    if (distance > pullThreshold) onPulled()
    startX.current = undefined
    setDistance(0)
  }
  return { distance, handlers: { onTouchMove: handleMove, onTouchEnd: handleEnd, onTouchCancel: handleEnd } }
}
