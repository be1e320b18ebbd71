import { action, makeObservable, observable, observableRef } from 'mobx'
import { ask } from '../core/api/ask'
import { isRetryable } from '../core/api/isRetryable'
import { DeviceUtil } from '../core/DeviceUtil'
import { eventBus } from '../core/EventBus'
import { TeenModeEvent } from '../core/events/TeenModeEvent'
import { getRandomPick } from '../core/format/getRandomPick'
import { getPhoneMaxConcurrentPlayers } from '../core/getPhoneMaxConcurrentPlayers'
import { parseJson } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { sessionLifecycle } from '../core/SessionLifecycle'
import { soloGames } from '../im/SoloGames'
import { S } from '../l10n/S'
import type { GameListModel } from '../model/game/GameListModel'
import { getGameCategories, getHomePageGames } from '../model/game/gameEndpoints'
import type { GameCategory } from '../model/game/gameStates'
import { fileCache } from '../platform/files/FileCache'
import { GameLauncher } from '../routes/GameLauncher'
import { storedGameData } from '../user/storedGameData'

/** A tab of the game catalog. */
export interface ConfigItem {
  topic: string
  selected: boolean
  title: string
  gameCategory: GameCategory
}

/** The games on the home page and the tabs of the game catalog. Use the shared instance, `groupGameLogic()`. */
export class GroupGameLogic {
  topicList: readonly ConfigItem[] = [
    { topic: 'persona', selected: true, title: S.current.characters, gameCategory: 'persona' },
    { topic: 'script', selected: false, title: S.current.plots, gameCategory: 'script' },
  ]
  selectedTopicIndex = 0

  // The games on the home page, including those that teen mode hides. Lists 1 and 2 are for the first page, with one or
  // two rows. List 3 is the second page.
  dataType1Games: readonly GameListModel[] = []
  dataType2Games: readonly GameListModel[] = []
  dataType3Games: readonly GameListModel[] = []
  isDoubleRow = false
  gamePages: readonly (readonly GameListModel[])[] = []
  /** Reserves space on the home page until the games are loaded. */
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
      updateFields: action,
    })
  }

  onInit(): void {
    const stored = getHomePageGames.response.read(parseJson(storedGameData.getHomeGames()))
    if (stored) this.setGameRows(stored.data_type_1, stored.data_type_2, stored.data_type_3)
    this.disposers = [eventBus.on(TeenModeEvent, () => this.handleGameList())]
  }

  onClose(): void {
    for (const dispose of this.disposers) dispose()
  }

  updateFields(change: Partial<GroupGameLogic>): void {
    Object.assign(this, change)
  }

  /** Loads the tabs of the game catalog. */
  async getGameTopic(): Promise<void> {
    const { data } = await ask(getGameCategories, {})
    if (!data?.config?.length) return
    // `refreshGameTopic` sets the titles and categories of known topics.
    const topicList = data.config.map((item) => ({
      ...item,
      title: '',
      gameCategory: 'script' as GameCategory,
    }))
    this.updateFields({ topicList })
    this.refreshGameTopic()
  }

  /** Updates the titles to the current language, and selects the default tab. */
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
    this.updateFields({ topicList, selectedTopicIndex })
  }

  /** Loads the games on the home page, and optionally preloads the first images. False if a retry makes sense. */
  async getOutsideGameList({ isPreload = true } = {}): Promise<boolean> {
    const { data, text, status } = await ask(getHomePageGames, {})
    if (!data?.success || !data.data_type_1.length || !data.data_type_2.length) {
      this.updateFields({ isLoadingGames: false })
      return !isRetryable({ status })
    }
    const { data_type_1, data_type_2, data_type_3 } = data
    soloGames().updateFromServer([...data_type_1, ...data_type_2, ...data_type_3])
    this.setGameRows(data_type_1, data_type_2, data_type_3)
    storedGameData.setHomeGames(text)
    const firstGames = isPreload ? this.dataType2Games.slice(0, 6) : []
    for (const { gameNewVersionListImageThumbnail: thumbnailUrl } of firstGames) {
      if (thumbnailUrl) void fileCache.preload(thumbnailUrl)
    }
    return true
  }

  private setGameRows(
    dataType1Games: readonly GameListModel[],
    dataType2Games: readonly GameListModel[],
    dataType3Games: readonly GameListModel[],
  ): void {
    this.updateFields({ dataType1Games, dataType2Games, dataType3Games })
    this.handleGameList()
    this.updateFields({ isLoadingGames: false })
  }

  /** Updates the pages of games on the home page, and picks the cards to animate on one of them. */
  handleGameList({ showGifIndex = 0 } = {}): void {
    const pages = this.getDataList()
    if (!DeviceUtil.isLowRamDevice()) animateRandomGames(pages[showGifIndex] ?? [])
    this.updateFields({ gamePages: pages.some((page) => page.length > 0) ? pages : [] })
  }

  /** The pages of games on the home page, without those that teen mode hides. */
  getDataList(): (readonly GameListModel[])[] {
    const { dataType1Games, dataType2Games, dataType3Games, isDoubleRow } = this
    return [isDoubleRow ? dataType2Games : dataType1Games, dataType3Games].map(
      GameLauncher.filtrateGameListForTeenMode,
    )
  }
}

/** Picks as many random cards as the phone can animate at once. */
function animateRandomGames(games: readonly GameListModel[]): void {
  const animated = new Set(getRandomPick(games, getPhoneMaxConcurrentPlayers()))
  for (const game of games) game.isShowGameGifBg = animated.has(game)
}

export const groupGameLogic = (): GroupGameLogic => locator.put(GroupGameLogic, () => new GroupGameLogic())

sessionLifecycle.removeOnSignOut(GroupGameLogic)
