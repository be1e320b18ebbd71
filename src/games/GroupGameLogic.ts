import { action, makeObservable, observable, observableRef } from 'mobx'
import { ask } from '../core/api/ask'
import { isFinalResponse } from '../core/api/isFinalResponse'
import { DeviceUtil } from '../core/DeviceUtil'
import { eventBus } from '../core/EventBus'
import { TeenModeEvent } from '../core/events/TeenModeEvent'
import { getRandomPick } from '../core/format/getRandomPick'
import { getPhoneMaxConcurrentPlayers } from '../core/getPhoneMaxConcurrentPlayers'
import { parseJson } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { gamesInPlay } from '../im/GamesInPlay'
import { S } from '../l10n/S'
import type { GameListModel } from '../model/game/GameListModel'
import { getGameListByShowType, getGameTopicConfig } from '../model/game/gameCalls'
import type { GameCategory } from '../model/game/gameStates'
import { fileCache } from '../platform/files/FileCache'
import { GameLauncher } from '../routes/GameLauncher'
import { storedGameSettings } from '../user/storedGameSettings'

/** One half of the catalogue. */
export interface ConfigItem {
  topic: string
  selected: boolean
  title: string
  gameCategory: GameCategory
}

/** What the screens of the games have in common. Take it with `groupGameLogic()`. */
export class GroupGameLogic {
  topicList: readonly ConfigItem[] = [
    { topic: 'persona', selected: true, title: S.current.characters, gameCategory: 'persona' },
    { topic: 'script', selected: false, title: S.current.plots, gameCategory: 'script' },
  ]
  selectedTopicIndex = 0

  // The games of the home page: its first page in one row, the same in two rows, and the second page. Also those that
  // teen mode keeps from the user now.
  dataType1Games: readonly GameListModel[] = []
  dataType2Games: readonly GameListModel[] = []
  dataType3Games: readonly GameListModel[] = []
  isDoubleRow = false
  gamePages: readonly (readonly GameListModel[])[] = []
  /** Until it is known whether there are any for the home page, their place is kept. */
  isLoadingGames = true

  private disposers: (() => void)[] = []

  constructor() {
    makeObservable(this, {
      topicList: observableRef,
      selectedTopicIndex: observable,
      dataType1Games: observableRef,
      dataType2Games: observableRef,
      dataType3Games: observableRef,
      gamePages: observableRef,
      isLoadingGames: observable,
      set: action,
    })
  }

  onInit(): void {
    const last = getGameListByShowType.response.read(parseJson(storedGameSettings.getHomeGames()))
    if (last) this.setGameRows(last.data_type_1, last.data_type_2, last.data_type_3)
    this.disposers = [eventBus.on(TeenModeEvent, () => this.handleGameList())]
  }

  onClose(): void {
    for (const end of this.disposers) end()
  }

  set(change: Partial<GroupGameLogic>): void {
    Object.assign(this, change)
  }

  async getGameTopic(): Promise<void> {
    const { data } = await ask(getGameTopicConfig, {})
    if (!data?.config?.length) return
    const topicList = data.config.map((item) => ({
      ...item,
      title: '',
      gameCategory: 'script' as GameCategory,
    }))
    this.set({ topicList })
    this.refreshGameTopic()
  }

  /** Names the topics in the user's language, and goes back to the one that comes first. */
  refreshGameTopic(): void {
    const topicList = this.topicList.map((item): ConfigItem => {
      if (item.topic === 'persona') return { ...item, title: S.current.characters, gameCategory: 'persona' }
      if (item.topic === 'script') return { ...item, title: S.current.plots, gameCategory: 'script' }
      return item
    })
    const selectedTopicIndex = Math.max(
      0,
      topicList.findLastIndex(({ selected }) => selected),
    )
    this.set({ topicList, selectedTopicIndex })
  }

  /** The games of the home page; at the start with their first pictures. False when no answer has come. */
  async getOutsideGameList({ isPreload = true } = {}): Promise<boolean> {
    const { data, text, status } = await ask(getGameListByShowType, {})
    if (!data?.success || !data.data_type_1.length || !data.data_type_2.length) {
      this.set({ isLoadingGames: false })
      return isFinalResponse({ status })
    }
    const { data_type_1, data_type_2, data_type_3 } = data
    gamesInPlay().updateFromServer([...data_type_1, ...data_type_2, ...data_type_3])
    this.setGameRows(data_type_1, data_type_2, data_type_3)
    storedGameSettings.setHomeGames(text)
    const first = isPreload ? this.dataType2Games.slice(0, 6) : []
    for (const { gameNewVersionListImageThumbnail: picture } of first) {
      if (picture) void fileCache.preload(picture)
    }
    return true
  }

  private setGameRows(
    dataType1Games: readonly GameListModel[],
    dataType2Games: readonly GameListModel[],
    dataType3Games: readonly GameListModel[],
  ): void {
    this.set({ dataType1Games, dataType2Games, dataType3Games })
    this.handleGameList()
    this.set({ isLoadingGames: false })
  }

  /** Makes the pages of the home page, and lets some cards of one of them move. */
  handleGameList({ showGifIndex = 0 } = {}): void {
    const pages = this.getDataList()
    if (!DeviceUtil.isLowRamDevice()) animateRandomGames(pages[showGifIndex] ?? [])
    this.set({ gamePages: pages.some((page) => page.length > 0) ? pages : [] })
  }

  getDataList(): (readonly GameListModel[])[] {
    const { dataType1Games, dataType2Games, dataType3Games, isDoubleRow } = this
    return [isDoubleRow ? dataType2Games : dataType1Games, dataType3Games].map(
      GameLauncher.filtrateGameListForTeenMode,
    )
  }
}

/** As many cards as the phone can move at once. */
function animateRandomGames(games: readonly GameListModel[]): void {
  const moving = new Set(getRandomPick(games, getPhoneMaxConcurrentPlayers()))
  for (const game of games) game.isShowGameGifBg = moving.has(game)
}

export const groupGameLogic = (): GroupGameLogic => locator.put(GroupGameLogic, () => new GroupGameLogic())

session.removeOnSignOut(GroupGameLogic)
