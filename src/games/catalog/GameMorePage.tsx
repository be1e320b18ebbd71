/*
 * Shows one category of games as a two-column list that can be refreshed, with a banner on top and
 * placeholders during the first load. A GameCategoryLogic made for this page holds the games and
 * the loading state, and the observer component redraws from it. Tapping a card runs a check first
 * if there is a group, then opens the game's chat. A separate hook measures the cards in the DOM
 * and tells the logic which games are in view, so that it can choose those to animate.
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
import { gameAvatarPage } from '../../routes/pages'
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

/** Height of a card with the gap below it. */
const rowHeight = 243.7

interface Props {
  category: GameCategory
  /**
   * Empty outside a group, which skips the check before a game opens.
   */
  parentGroupId: ImGroupId
  /**
   * Held by the parent, so several pages can share one banner state.
   */
  isBannerShown: boolean
  onBannerClosed: () => void
}

/** The list of games in one category of the catalog. */
export const GameMorePage = observer(function GameMorePage({ category, parentGroupId, ...banner }: Props) {
  // Made once per mount. A later change of category would not reach it, so a different category
  // needs a new mount, for example through another key.
  const [logic] = useState(() => new GameCategoryLogic(category))
  const scroller = useRef<HTMLDivElement>(null)
  useEffect(() => {
    void logic.refresh()
  }, [logic])
  useAnimateVisibleCards(logic, scroller)

  // A stable function matters here: observer components skip rendering when their props are
  // unchanged, so cards need not redraw each time the list does.
  const openGame = useCallback(
    async (game: GameListModel) => {
      // Remembered before the wait below, to notice afterwards whether the user is still on the
      // same page.
      const page = navigator.top
      if (parentGroupId && !(await logic.checkUserGameGroup(game.gameId ?? '', parentGroupId))) return
      // Don't create a game, which costs credits, if the user has gone back in the meantime.
      if (navigator.top !== page) return
      GameLauncher.goToGameChat(AnalyticEvent.gameFromGaming, game, parentGroupId)
    },
    [logic, parentGroupId],
  )
  const { gameList, isLoading, footerState } = logic
  // An empty list gets no footer, so nothing asks for more while the first page is loading. After
  // a failure the footer appears even without games, which leaves a way to try again.
  const hasFooter = gameList.length > 0 || footerState === 'failed'
  return (
    <RefreshableList
      className={styles.page}
      scrollerRef={scroller}
      headerHeight={35}
      iconOffset={0}
      onRefresh={() => logic.refresh()}
      {...(hasFooter && {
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
          {(game) => <GameListCard game={game} onOpen={openGame} />}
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
 * Being an observer itself, a card can redraw alone when an observable field of its game changes.
 * Its data-game attribute is how useAnimateVisibleCards finds it and matches it to a game.
 */
const GameListCard = observer(function GameListCard({ game, onOpen }: CardProps) {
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

/** Animates a random selection of the fully visible cards, and picks new ones whenever scrolling stops. */
function useAnimateVisibleCards(
  logic: GameCategoryLogic,
  scroller: React.RefObject<HTMLDivElement | null>,
): void {
  // A boolean rather than the length: the effect starts when the first games arrive and doesn't
  // restart with every further page.
  const hasGames = logic.gameList.length > 0
  useEffect(() => {
    const list = scroller.current
    if (!list || !hasGames) return
    const animateVisibleCards = () => {
      const { top, bottom, left, right } = list.getBoundingClientRect()
      const visible = [...list.querySelectorAll<HTMLElement>('[data-game]')].filter((card) => {
        const rect = card.getBoundingClientRect()
        // Both edges must be inside: in a list reaching from 100 to 800, a card from 560 to 790
        // counts, one from 600 to 830 doesn't.
        const isVerticallyVisible = rect.top >= top && rect.bottom <= bottom
        // The list's own box moves along with its page, so a list lying off to the right would
        // still contain its cards. On a screen 360 wide, a card there ending at 530 is ruled out
        // by innerWidth.
        return isVerticallyVisible && rect.left >= left && rect.right <= right && rect.right <= innerWidth
      })
      const ids = new Set(visible.map((card) => card.dataset.game))
      // Passes on the game objects from the logic's own list; the DOM supplies just their ids.
      logic.animateRandomGames(logic.gameList.filter(({ gameId }) => ids.has(gameId)))
    }
    // The list may also have scrolled into view as a whole, when the user swiped to its tab.
    const handleScrollEnd = ({ target }: Event) => (target as Node).contains(list) && animateVisibleCards()
    // The first choice can't wait for a scroll, since the user may not scroll at all.
    const timer = setTimeout(animateVisibleCards, 300)
    // The scrollend event of an element doesn't bubble, so the document has to listen in the
    // capture phase to hear both the list and the scrollers around it.
    document.addEventListener('scrollend', handleScrollEnd, true)
    // Without clearing the timer, a page closed within 300 ms would still make its choice.
    return () => {
      clearTimeout(timer)
      document.removeEventListener('scrollend', handleScrollEnd, true)
    }
  }, [logic, scroller, hasGames])
}

const CharacterBanner = observer(function CharacterBanner({
  isBannerShown,
  onBannerClosed,
}: Pick<Props, 'isBannerShown' | 'onBannerClosed'>) {
  // Either reason is enough: the user closed the banner, or already has a character.
  if (!isBannerShown || hasUserGameCharacter()) return null
  return (
    <aside className={styles.banner} style={{ backgroundImage: `url(${svgUrl('icon_characters')})` }}>
      <p>{S.current.uploadYourPhotoToAppearInTheGame}</p>
      <TapHigh className={styles.go} onTap={() => void gameAvatarPage.open()}>
        GO
      </TapHigh>
      <TapHigh className={styles.close} onTap={onBannerClosed} aria-label={S.current.close}>
        <SvgIcon name="icon_delete" size={16} />
      </TapHigh>
    </aside>
  )
})

/**
 * Placeholders for a list that hasn't loaded yet, hidden from screen readers because they carry no
 * content.
 */
export function GameSkeletonPage({ itemCount = 10 }) {
  return (
    <div className={styles.grid} aria-hidden>
      {Array.from({ length: itemCount }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the items are identical
        <div key={index}>
          <BuildShimmerContainer radius={10} />
        </div>
      ))}
    </div>
  )
}
