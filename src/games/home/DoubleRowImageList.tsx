import { observer } from 'mobx-react-lite'
import { type TouchEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { locator } from '../../core/ServiceLocator'
import { AgoraLogic } from '../../im/AgoraLogic'
import { storedGroups } from '../../im/storedGroups'
import type { GameListModel } from '../../model/game/GameListModel'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { GameLauncher } from '../../routes/GameLauncher'
import { gameCenter } from '../../routes/pages'
import { scaledLength } from '../../ui/look/scaledLength'
import { nextPaint } from '../../ui/screen/nextPaint'
import { CommonErrorWidget } from '../../ui/widgets/CommonErrorWidget'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { GameHomeAiItemLay, GameHomeItemLay } from '../catalogue/GameCards'
import { groupGameLogic } from '../GroupGameLogic'
import styles from './DoubleRowImageList.module.css'

const cardHeight = (393 - 48) / 3 / 0.7516
const [oneRowHeight, twoRowHeight] = [cardHeight + 6, 2 * cardHeight + 14]
/** With more conversations than these, the games make room for them. */
const maxGroupsForTwoRows = 6
/** Let go beyond this, the strip leads into the catalogue. */
const pullThreshold = 20

/** The games of the home page: two pages to swipe, and behind them the catalogue. */
export const DoubleRowImageList = observer(function DoubleRowImageList() {
  const [logic] = useState(groupGameLogic)
  const pager = useRef<HTMLDivElement>(null)
  const [page, setPage] = useState(0)
  const [isPainted, setPainted] = useState(false)
  useEffect(() => void nextPaint().then(() => setPainted(true)), [])
  const agora = locator.maybeFind(AgoraLogic)
  const isSmall = Math.min(screen.width, screen.height) < 360
  const groups = agora
    ? agora.conversationList.length || storedGroups.getTopGroupIds(agora.agoraUserId).length
    : 0
  const isDoubleRow = !isSmall && groups <= maxGroupsForTwoRows
  const pages = logic.gamePages
  const pull = useOverscrollPull(pager, () => void gameCenter.open({}))

  useLayoutEffect(() => {
    if (logic.isDoubleRow === isDoubleRow) return
    logic.isDoubleRow = isDoubleRow
    logic.handleGameList()
    pager.current?.scrollTo({ left: 0 })
  }, [logic, isDoubleRow])

  const settle = () => {
    const { scrollLeft, clientWidth } = pager.current!
    const shown = Math.round(scrollLeft / clientWidth)
    if (shown === page) return
    setPage(shown)
    logic.handleGameList({ showGifIndex: shown })
  }
  const open = (game: GameListModel) => GameLauncher.goToGameChat(AnalyticEvent.gameFromTazuri, game)
  const height = scaledLength(isDoubleRow || page > 0 ? twoRowHeight : oneRowHeight)
  const isPulled = pull.distance > 1
  return (
    <div className={styles.strip}>
      <div
        ref={pager}
        className={styles.pager}
        style={{ height, transform: `translateX(${-pull.distance}px)` }}
        data-pulled={isPulled || undefined}
        onScrollEnd={settle}
        {...pull.handlers}
      >
        {logic.isLoadingGames && <CardsSkeleton />}
        {pages.map((games, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the first stays the first
          <div key={index} className={styles.page}>
            {/* What lies aside comes after the conversations. */}
            {(index === 0 || isPainted) &&
              games.map((game) => (
                <CommonErrorWidget key={game.gameId} resetKey={game}>
                  <StripCard game={game} onTap={() => open(game)} />
                </CommonErrorWidget>
              ))}
          </div>
        ))}
      </div>
      <span
        className={styles.arrow}
        style={{
          transform: `translateX(${-Math.min(pull.distance, 40)}px) rotate(${pull.distance > pullThreshold ? 180 : 0}deg)`,
        }}
      >
        <SvgIcon name="icon_more" size={20} />
      </span>
      <div className={styles.dots} aria-hidden>
        {[...pages, 'catalogue'].map((_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike
          <i key={index} data-here={index === (isPulled ? pages.length : page) || undefined} />
        ))}
      </div>
    </div>
  )
})

/** Before anybody knows how many rows there is room for. */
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
      // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike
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

/** How far a finger pulls beyond the last page; letting go far enough does something. */
function useOverscrollPull(pager: React.RefObject<HTMLDivElement | null>, onPulled: () => void) {
  const [distance, setDistance] = useState(0)
  const start = useRef<number>(undefined)
  const move = ({ touches }: TouchEvent) => {
    const { scrollLeft, scrollWidth, clientWidth } = pager.current!
    const x = touches[0]!.clientX
    const isAtEnd = scrollLeft + clientWidth >= scrollWidth - 1
    if (!isAtEnd) start.current = undefined
    else start.current ??= x
    setDistance(start.current === undefined ? 0 : Math.max(0, (start.current - x) * 0.3))
  }
  const end = () => {
    if (distance > pullThreshold) onPulled()
    start.current = undefined
    setDistance(0)
  }
  return { distance, handlers: { onTouchMove: move, onTouchEnd: end, onTouchCancel: end } }
}
