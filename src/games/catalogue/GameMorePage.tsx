/*
 * Shows the games of one category in two columns, with a banner above them. The page owns a
 * GameCategoryLogic: mounting or pulling down calls its refresh, reaching for more calls loadMore,
 * and the observed list, loading flag and footer state come back into the render. A tap leads
 * through an optional group check to the game's chat. Beside this, a hook measures which cards are
 * in sight and hands their games to the logic, which sets the flag that lets a card move.
 */
import { observer } from 'mobx-react-lite'
import { useCallback, useEffect, useRef, useState } from 'react'
import { navigator } from '../../core/navigator/Navigator'
import { S } from '../../l10n/S'
import type { GameListModel } from '../../model/game/GameListModel'
import type { GameCategory } from '../../model/game/gameStates'
import type { ImGroupId } from '../../model/group/ids'
import { AnalyticEvent } from '../../platform/analytics/AnalyticEvent'
import { GameLauncher } from '../../routes/GameLauncher'
import { createGameCharacterPage } from '../../routes/pages'
import { svgUrl } from '../../ui/pictures/svgUrl'
import { BuildShimmerContainer } from '../../ui/widgets/images/BuildShimmerContainer'
import { RefreshableList } from '../../ui/widgets/lists/RefreshableList'
import { VirtualList } from '../../ui/widgets/lists/VirtualList'
import { SvgIcon } from '../../ui/widgets/SvgIcon'
import { TapHigh } from '../../ui/widgets/TapHigh'
import { hasUserGameCharacter } from '../../user/userGameCharacter'
import { GameHomeAiItemLay } from './GameCards'
import { GameCategoryLogic } from './GameCategoryLogic'
import styles from './GameMorePage.module.css'

/** A card, and what is free below it. */
const rowHeight = 243.7

interface Props {
  category: GameCategory
  /**
   * An empty id means that no group has to be asked before a game opens.
   */
  parentGroupId: ImGroupId
  isBannerShown: boolean
  onBannerClosed: () => void
}

/** One half of the catalogue. */
export const GameMorePage = observer(function GameMorePage({ category, parentGroupId, ...banner }: Props) {
  // Lives as long as the page is mounted and keeps the category it began with, even if the prop
  // changes.
  const [logic] = useState(() => new GameCategoryLogic(category))
  const scroller = useRef<HTMLDivElement>(null)
  // The logic starts with isLoading true and no games, so the skeleton is there from the first
  // render until this reading ends.
  useEffect(() => {
    void logic.refresh()
  }, [logic])
  useAnimateVisibleCards(logic, scroller)

  // Keeps its identity between renders, so that cards, which as observers compare their props,
  // aren't all drawn again when the list grows.
  const open = useCallback(
    async (game: GameListModel) => {
      // Taken before the group check, which waits for the server; the user may leave during that
      // time.
      const page = navigator.top
      // The check itself tells the user why a game is refused, so nothing more is shown here.
      if (parentGroupId && !(await logic.checkUserGameGroup(game.gameId ?? '', parentGroupId))) return
      // Whoever has gone back meanwhile doesn't want it any more, and each game costs something.
      if (navigator.top !== page) return
      GameLauncher.goToGameChat(AnalyticEvent.gameFromGaming, game, parentGroupId)
    },
    [logic, parentGroupId],
  )
  const { gameList, isLoading, footerState } = logic
  return (
    <RefreshableList
      className={styles.page}
      scrollerRef={scroller}
      headerHeight={35}
      iconOffset={0}
      onRefresh={() => logic.refresh()}
      {...((gameList.length > 0 || footerState === 'failed') && {
        onLoadMore: () => void logic.loadMore(),
        footerState,
      })}
    >
      <CharacterBanner {...banner} />
      {gameList.length === 0 && isLoading ? (
        <GameSkeletonPage />
      ) : (
        <VirtualList
          className={styles.cards}
          items={gameList}
          getKey={({ gameId = '' }) => gameId}
          rowHeight={rowHeight}
          columns={2}
        >
          {(game) => <GameListCard game={game} onOpen={open} />}
        </VirtualList>
      )}
    </RefreshableList>
  )
})

interface CardProps {
  game: GameListModel
  onOpen: (game: GameListModel) => Promise<void>
}

/**
 * The data-game attribute ties the element to its game; without it the hook below would find no
 * cards to move.
 */
const GameListCard = observer(function Card({ game, onOpen }: CardProps) {
  return (
    <div className={styles.card} data-game={game.gameId}>
      <GameHomeAiItemLay
        name={game.gameName ?? ''}
        description={game.gameIntro ?? ''}
        activityValue={game.gameActiveValue ?? 0}
        imageUrl={game.gameNewVersionListImage ?? ''}
        thumbnailUrl={game.gameNewVersionListImageThumbnail ?? ''}
        canAnimate={game.isShowGameGifBg}
        badgeMargin={10}
        isShowChat={false}
        onTap={() => void onOpen(game)}
      />
    </div>
  )
})

/** Whenever the list comes to rest, others of the cards that are wholly in sight move. */
function useAnimateVisibleCards(
  logic: GameCategoryLogic,
  scroller: React.RefObject<HTMLDivElement | null>,
): void {
  // Turns true once, when the first games come. Depending on the length instead would set the
  // timer again after each page that adds games.
  const isHere = logic.gameList.length > 0
  useEffect(() => {
    const list = scroller.current
    if (!list || !isHere) return
    const choose = () => {
      const { top, bottom, left, right } = list.getBoundingClientRect()
      // Asks the DOM afresh each time, since a virtual list keeps elements just for the rows near
      // the visible part.
      const visible = [...list.querySelectorAll<HTMLElement>('[data-game]')].filter((card) => {
        const place = card.getBoundingClientRect()
        // A card that is cut off doesn't count: if the list ends at 700, one from 480 to 710 is
        // left out.
        const isInHeight = place.top >= top && place.bottom <= bottom
        // The last condition concerns a list still off the right edge, whose cards do lie within
        // its own box. With a width of 400, a card ending at 590 fails it.
        return isInHeight && place.left >= left && place.right <= right && place.right <= innerWidth
      })
      const ids = new Set(visible.map((card) => card.dataset.game))
      // The logic compares by object, so it must get the very games of its list, not copies. An
      // empty selection is passed on too and brings the cards to rest, except on a phone with
      // little memory, where the call does nothing.
      logic.animateRandomGames(logic.gameList.filter(({ gameId }) => ids.has(gameId)))
    }
    // Also when the user has come here from the other half.
    const ended = ({ target }: Event) => (target as Node).contains(list) && choose()
    // Makes a first choice for a list that nobody has scrolled yet.
    const timer = setTimeout(choose, 300)
    // Listens while capturing, because an element's scrollend doesn't bubble up to the document.
    document.addEventListener('scrollend', ended, true)
    // Removal needs the same function and the same capture flag, or the listener would stay.
    return () => {
      clearTimeout(timer)
      document.removeEventListener('scrollend', ended, true)
    }
  }, [logic, scroller, isHere])
}

const CharacterBanner = observer(function CharacterBanner({
  isBannerShown,
  onBannerClosed,
}: Pick<Props, 'isBannerShown' | 'onBannerClosed'>) {
  // Closing is remembered by the parent while it is mounted; a character of the user's own hides
  // the banner regardless of that.
  if (!isBannerShown || hasUserGameCharacter()) return null
  return (
    <aside className={styles.banner} style={{ backgroundImage: `url(${svgUrl('icon_characters')})` }}>
      <p>{S.current.uploadYourPhotoToAppearInTheGame}</p>
      <TapHigh className={styles.go} onTap={() => void createGameCharacterPage.open()}>
        GO
      </TapHigh>
      <TapHigh className={styles.close} onTap={onBannerClosed} aria-label={S.current.close}>
        <SvgIcon name="icon_delete" size={16} />
      </TapHigh>
    </aside>
  )
})

/**
 * Grey boxes in place of cards, as many as itemCount says, and silent for screen readers.
 */
export function GameSkeletonPage({ itemCount = 10 }) {
  return (
    <div className={styles.grid} aria-hidden>
      {Array.from({ length: itemCount }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike
        <div key={index}>
          <BuildShimmerContainer radius={10} />
        </div>
      ))}
    </div>
  )
}
