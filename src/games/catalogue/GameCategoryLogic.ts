import { action, makeObservable, observable, observableRef } from 'mobx'
import { ask } from '../../core/api/ask'
import { DeviceUtil } from '../../core/DeviceUtil'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { showFailToast } from '../../core/feedback/toastUtil'
import { getRandomPick } from '../../core/format/getRandomPick'
import { getPhoneMaxConcurrentPlayers } from '../../core/getPhoneMaxConcurrentPlayers'
import { gamesInPlay } from '../../im/GamesInPlay'
import { errorMessageFor } from '../../l10n/errorMessageFor'
import type { GameListModel } from '../../model/game/GameListModel'
import { checkUserGameGroup, getGameList } from '../../model/game/gameCalls'
import type { GameCategory } from '../../model/game/gameStates'
import type { ImGroupId } from '../../model/group/ids'
import { GameLauncher } from '../../routes/GameLauncher'
import type { FooterState } from '../../ui/widgets/lists/SmartFooterLay'

const pageSize = 20

/** One half of the catalogue, as far as it was read. */
export class GameCategoryLogic {
  /** The last page that is here. */
  page = 0
  isLoading = true
  gameList: readonly GameListModel[] = []
  footerState: FooterState = 'idle'
  /** Counts the readings from the start: what an earlier one still brings comes too late. */
  private latestRequestId = 0

  constructor(readonly category: GameCategory) {
    makeObservable<this, 'addPage' | 'setFooterState'>(this, {
      isLoading: observable,
      gameList: observableRef,
      footerState: observable,
      addPage: action,
      setFooterState: action,
    })
  }

  /** From the first page on. The games that are here stay until others come. */
  async refresh(): Promise<void> {
    this.latestRequestId++
    await this.loadPage(1)
  }

  /** After a failure the same page again. */
  async loadMore(): Promise<void> {
    if (this.footerState === 'loading') return
    this.setFooterState('loading')
    await this.loadPage(this.page + 1)
  }

  private async loadPage(page: number): Promise<void> {
    const { category, latestRequestId } = this
    const { data: answer } = await ask(getGameList, { page, page_size: pageSize, game_category: category })
    if (latestRequestId !== this.latestRequestId) return
    if (!answer?.success) return this.setFooterState('failed')
    const { data, pagination } = answer
    gamesInPlay().updateFromServer(data)
    const hasMore = pagination
      ? page < Math.ceil((pagination.total ?? 0) / pageSize)
      : data.length >= pageSize
    this.addPage(page, data, hasMore)
  }

  private addPage(page: number, games: GameListModel[], hasMore: boolean): void {
    const kept = page === 1 && games.length > 0 ? [] : this.gameList
    // Between two pages the order may have changed.
    const known = new Set(kept.map(({ gameId }) => gameId))
    const added = GameLauncher.filtrateGameListForTeenMode(games).filter(({ gameId }) => !known.has(gameId))
    this.gameList = [...kept, ...added]
    this.page = page
    this.isLoading = false
    this.footerState = hasMore ? 'idle' : 'noMore'
  }

  private setFooterState(footer: FooterState): void {
    this.footerState = footer
    if (footer === 'failed') this.isLoading = false
  }

  /** Of the cards that are wholly in sight, as many move as the phone can bear. */
  animateRandomGames(visible: readonly GameListModel[]): void {
    if (DeviceUtil.isLowRamDevice()) return
    const moving = new Set(getRandomPick(visible, getPhoneMaxConcurrentPlayers()))
    for (const game of this.gameList) game.isShowGameGifBg = moving.has(game)
  }

  /** Whether a game may be started from this group. If not, the user is told why. */
  async checkUserGameGroup(gameId: string, parentGroupId: ImGroupId): Promise<boolean> {
    const question = { game_id: gameId, parent_agora_group_id: parentGroupId }
    const reply = await LoadingUtil.showWhile(ask(checkUserGameGroup, question), 3)
    // A success is a refusal here.
    if (reply.data?.success === false) return true
    showFailToast(errorMessageFor(reply))
    return false
  }
}
