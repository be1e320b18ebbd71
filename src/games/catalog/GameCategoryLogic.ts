import { action, makeObservable, observable, observableRef } from 'mobx'
import { ask } from '../../core/api/ask'
import { DeviceUtil } from '../../core/DeviceUtil'
import { LoadingUtil, LoadStayType } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { getRandomPick } from '../../core/format/getRandomPick'
import { getPhoneMaxConcurrentPlayers } from '../../core/getPhoneMaxConcurrentPlayers'
import { soloGames } from '../../im/SoloGames'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import type { GameListModel } from '../../model/game/GameListModel'
import { checkUserGameGroup, getCatalogPage } from '../../model/game/gameEndpoints'
import type { GameCategory } from '../../model/game/gameStates'
import type { ImGroupId } from '../../model/group/ids'
import { GameLauncher } from '../../routes/GameLauncher'
import type { FooterState } from '../../ui/widgets/lists/SmartFooterLay'

const pageSize = 20

/** One category of the game catalog, loaded page by page. */
export class GameCategoryLogic {
  /** The last page loaded. */
  page = 0
  isLoading = true
  gameList: readonly GameListModel[] = []
  footerState: FooterState = 'idle'
  /** Incremented on each refresh, so that responses to earlier requests are ignored. */
  private refreshCount = 0

  constructor(readonly category: GameCategory) {
    makeObservable<this, 'addPage' | 'setFooterState'>(this, {
      isLoading: observable,
      gameList: observableRef,
      footerState: observable,
      addPage: action,
      setFooterState: action,
    })
  }

  /** Starts over from the first page. The current games stay visible until the new ones arrive. */
  async refresh(): Promise<void> {
    this.refreshCount++
    await this.loadPage(1)
  }

  /** Loads the next page, or retries the one that failed. */
  async loadMore(): Promise<void> {
    if (this.footerState === 'loading') return
    this.setFooterState('loading')
    await this.loadPage(this.page + 1)
  }

  private async loadPage(page: number): Promise<void> {
    const { category, refreshCount } = this
    const { data: response } = await ask(getCatalogPage, {
      page,
      page_size: pageSize,
      game_category: category,
    })
    if (refreshCount !== this.refreshCount) return
    if (!response?.success) return this.setFooterState('failed')
    const { data, pagination } = response
    soloGames().updateFromServer(data)
    const hasMore = pagination
      ? page < Math.ceil((pagination.total ?? 0) / pageSize)
      : data.length >= pageSize
    this.addPage(page, data, hasMore)
  }

  private addPage(page: number, games: GameListModel[], hasMore: boolean): void {
    const startsOver = page === 1 && games.length > 0
    const kept = startsOver ? [] : this.gameList
    // If the order has changed between two requests, the new page may contain games of an earlier one.
    const knownIds = new Set(kept.map(({ gameId }) => gameId))
    const added = GameLauncher.filtrateGameListForTeenMode(games).filter(
      ({ gameId }) => !knownIds.has(gameId),
    )
    this.gameList = [...kept, ...added]
    this.page = page
    this.isLoading = false
    this.footerState = hasMore ? 'idle' : 'noMore'
  }

  private setFooterState(footer: FooterState): void {
    this.footerState = footer
    if (footer === 'failed') this.isLoading = false
  }

  /** Picks as many random cards as the phone can animate at once. */
  animateRandomGames(visible: readonly GameListModel[]): void {
    if (DeviceUtil.isLowRamDevice()) return
    const animated = new Set(getRandomPick(visible, getPhoneMaxConcurrentPlayers()))
    for (const game of this.gameList) game.isShowGameGifBg = animated.has(game)
  }

  /** Returns whether a game may be started from this group. If not, shows the reason. */
  async checkUserGameGroup(gameId: string, parentGroupId: ImGroupId): Promise<boolean> {
    const request = { game_id: gameId, parent_agora_group_id: parentGroupId }
    const response = await LoadingUtil.showWhile(ask(checkUserGameGroup, request), LoadStayType.spinner)
    // `success` means that the game is already running in this group.
    if (response.data?.success === false) return true
    showFailToast(errorMessageFor(response))
    return false
  }
}
