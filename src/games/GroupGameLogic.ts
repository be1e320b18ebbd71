import { action, makeObservable, observable, observableRef } from 'mobx'
import { ask } from '../core/api/ask'
import { DeviceUtil } from '../core/DeviceUtil'
import { eventBus } from '../core/EventBus'
import { TeenModeEvent } from '../core/events/TeenModeEvent'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showInfoToast } from '../core/feedback/toastUtil'
import { getRandomPick } from '../core/format/getRandomPick'
import { getPhoneMaxConcurrentPlayers } from '../core/getPhoneMaxConcurrentPlayers'
import { valueIn } from '../core/json/Codec'
import { locator } from '../core/ServiceLocator'
import { session } from '../core/Session'
import { wordsIn } from '../l10n/failureText'
import { S } from '../l10n/S'
import type { GameDataModel } from '../model/game/GameInfoModel'
import type { GameListModel } from '../model/game/GameListModel'
import {
  createGameGroup,
  type GameModel,
  getGameInfo,
  getGameListByShowType,
  getGameTopicConfig,
  helpMeToAnswer,
  quitSingleGameGroup,
} from '../model/game/gameCalls'
import type { GameCategory } from '../model/game/gameStates'
import type { ImGroupId } from '../model/group/ids'
import { fileCache } from '../platform/files/FileCache'
import { GameUtil } from '../routes/GameUtil'
import { GlobalNetUtils } from '../user/plan/GlobalNetUtils'
import { storedGameSettings } from '../user/storedGameSettings'
import { filtrateGameListForTeenMode } from './filtrateGameListForTeenMode'
import { GamesGroupIdEvent } from './GamesGroupIdEvent'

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

  // The games of the home page: its first page in one row, the same in two rows, and the second page.
  dataType1Games: readonly GameListModel[] = []
  dataType2Games: readonly GameListModel[] = []
  dataType3Games: readonly GameListModel[] = []
  isDoubleRow = false
  gamePages: readonly (readonly GameListModel[])[] = []

  /** The group that was made for the room, and what it plays. */
  gameModel: GameModel | undefined
  gameData: GameDataModel | undefined
  /** What the user could answer to the newest message. */
  helpMeReplyList: readonly string[] = []
  /** A picture or film that was made for the story covers the room. */
  isShowGameMultimodal = false
  groupGameBackgroundImage = ''

  private endings: (() => void)[] = []

  constructor() {
    makeObservable(this, {
      topicList: observableRef,
      selectedTopicIndex: observable,
      dataType1Games: observableRef,
      dataType2Games: observableRef,
      dataType3Games: observableRef,
      gamePages: observableRef,
      gameModel: observableRef,
      gameData: observableRef,
      helpMeReplyList: observableRef,
      isShowGameMultimodal: observable,
      groupGameBackgroundImage: observable,
      set: action,
    })
  }

  onInit(): void {
    const last = getGameListByShowType.answer.read(valueIn(storedGameSettings.getHomeGames()))
    if (last) this.setRows(last.data_type_1, last.data_type_2, last.data_type_3)
    this.endings = [
      eventBus.on(TeenModeEvent, ({ isOpen }) => {
        const { dataType1Games, dataType2Games, dataType3Games } = this
        this.setRows(dataType1Games, dataType2Games, dataType3Games)
        // The games that were held back are not in these rows.
        if (!isOpen) void this.getOutsideGameList({ isPreload: false })
      }),
      eventBus.on(GamesGroupIdEvent, ({ gameId, thirdChatGroupId }) => {
        for (const game of [...this.dataType1Games, ...this.dataType2Games, ...this.dataType3Games]) {
          if (game.gameId === gameId) game.gameContinueGroupId = thirdChatGroupId
        }
      }),
    ]
  }

  onClose(): void {
    for (const end of this.endings) end()
  }

  set(change: Partial<GroupGameLogic>): void {
    Object.assign(this, change)
  }

  async getGameTopic(): Promise<void> {
    const { answer } = await ask(getGameTopicConfig, {})
    if (!answer?.config?.length) return
    const topicList = answer.config.map((item) => ({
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

  /** The games of the home page; at the start with their first pictures. */
  async getOutsideGameList({ isPreload = true } = {}): Promise<void> {
    const { answer, text } = await ask(getGameListByShowType, {})
    if (!answer?.success || !answer.data_type_1.length || !answer.data_type_2.length) return
    this.setRows(answer.data_type_1, answer.data_type_2, answer.data_type_3)
    storedGameSettings.setHomeGames(text)
    if (!isPreload) return
    for (const { gameNewVersionListImageThumbnail: picture } of this.dataType2Games.slice(0, 6)) {
      if (picture) void fileCache.preload(picture)
    }
  }

  private setRows(...rows: (readonly GameListModel[])[]): void {
    const [dataType1Games, dataType2Games, dataType3Games] = rows.map(filtrateGameListForTeenMode)
    this.set({ dataType1Games, dataType2Games, dataType3Games } as Partial<GroupGameLogic>)
    this.handleGameList()
  }

  /** Makes the pages of the home page, and lets some cards of one of them move. */
  handleGameList({ showGifIndex = 0 } = {}): void {
    const pages = this.getDataList()
    if (!DeviceUtil.isLowRamDevice()) showGifImage(pages[showGifIndex] ?? [])
    this.set({ gamePages: pages.some((page) => page.length > 0) ? pages : [] })
  }

  getDataList(): (readonly GameListModel[])[] {
    return [this.isDoubleRow ? this.dataType2Games : this.dataType1Games, this.dataType3Games]
  }

  async getGameInfo(gameId: string): Promise<void> {
    this.set({ gameModel: undefined })
    if (!gameId) return
    const { answer } = await ask(getGameInfo, { game_id: gameId })
    if (answer?.success && answer.data) this.set({ gameData: answer.data })
  }

  /**
   * Makes the group in which a game is played, which can take more than a minute. False when there is none; where
   * that is for want of credits or a plan, `beforeOffer` runs before the user is led to the plans.
   */
  async getCreateGameGroup(
    gameId: string,
    parentGroupId: ImGroupId = '',
    beforeOffer: () => Promise<void> | void = () => {},
  ): Promise<boolean> {
    const { answer, body } = await ask(createGameGroup, {
      source: 2,
      is_pre_existing_artifact: false,
      cardinality: 1,
      game_id: gameId,
      game_experience: false,
      is_user_profile: true,
      parent_agora_group_id: parentGroupId || undefined,
    })
    LoadingUtil.dismiss()
    if (!answer) {
      showFailToast(wordsIn(body, 'message', 'detail') ?? S.current.systemBusyPleaseTryAgain)
      return false
    }
    this.set({ gameModel: answer })
    if (answer.payment_type !== 'play_now') {
      await beforeOffer()
      void GameUtil.navigateByCode(answer.payment_type)
      return false
    }
    if (parentGroupId) {
      showInfoToast(S.current.gameCardSharedToTheGroupAnyoneCanJoinAnytime, {
        textColor: '#ffffff',
        backgroundColor: '#33343a',
      })
    } else eventBus.fire(new GamesGroupIdEvent(gameId, answer.third_chat_group_id))
    return true
  }

  async getGameHelpMeReply(gameId: string, thirdChatGroupId: ImGroupId, messageId: string): Promise<void> {
    const { answer } = await ask(helpMeToAnswer, {
      third_message_id: messageId,
      game_id: gameId,
      third_chat_group_id: thirdChatGroupId,
    })
    const replies = answer?.data?.replies
    if (answer?.success && replies?.length) this.set({ helpMeReplyList: replies })
  }

  /** False when the back end keeps the user in it. */
  async quitGameGroup(thirdChatGroupId: ImGroupId): Promise<boolean> {
    const { answer } = await ask(quitSingleGameGroup, { third_chat_group_id: thirdChatGroupId })
    return answer?.success === true
  }

  async fetchUserCredits(): Promise<void> {
    await GlobalNetUtils.onRequestUserRemaining()
  }
}

/** As many cards as the phone can move at once. */
function showGifImage(games: readonly GameListModel[]): void {
  const moving = new Set(getRandomPick(games, getPhoneMaxConcurrentPlayers()))
  for (const game of games) game.isShowGameGifBg = moving.has(game)
}

export const groupGameLogic = (): GroupGameLogic => locator.put(GroupGameLogic, () => new GroupGameLogic())

session.owns(GroupGameLogic)
