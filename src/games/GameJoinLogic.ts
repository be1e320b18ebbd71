import { action, makeObservable, observableRef } from 'mobx'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ask } from '../core/api/ask'
import { eventBus } from '../core/EventBus'
import { locator } from '../core/ServiceLocator'
import { GameCardEvent } from '../model/game/GameCardEvent'
import type { GameCardInfo } from '../model/game/GameCardInfo'
import { GameJoinLogicModel } from '../model/game/GameInfoModel'
import { getGroupGameInfo } from '../model/game/gameCalls'
import type { GroupChat } from '../model/group/GroupChat'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { GameLauncher } from '../routes/GameLauncher'

/** The games that run in one group, for as long as its conversation is open. */
export class GameJoinLogic {
  gameList: readonly GameJoinLogicModel[] = []

  constructor(private readonly group: GroupChat) {
    makeObservable<this, 'setGameList'>(this, { gameList: observableRef, setGameList: action })
  }

  /** Returns the way to stop. */
  subscribe(): () => void {
    void this.loadData()
    return eventBus.on(GameCardEvent, ({ card, isNew }) => this.updateGameInfo(card, isNew))
  }

  async loadData(): Promise<void> {
    const { data } = await ask(getGroupGameInfo, { agora_group_id: this.group.imGroupId })
    if (data) this.setGameList(data.data)
  }

  /** A card in a conversation says how a game stands; a new one tells of a new game. */
  updateGameInfo(card: GameCardInfo, isNew: boolean): void {
    const id = card.game_sub_group_id
    const isListed = this.gameList.some(({ game_group_info: info }) => info?.game_group_id === id)
    const updated = this.gameList.map((each) =>
      each.game_group_info?.game_group_id === id ? updateFromCard(each, card) : each,
    )
    const isOver = card.game_status === 2
    this.setGameList(updated.filter(({ game_group_info: info }) => info?.game_group_id !== id || !isOver))
    const isHere = card.game_parent_group_id !== undefined && card.game_parent_group_id === this.group.groupId
    if (isNew && isHere && !isListed && !isOver)
      this.setGameList([...this.gameList, runningGameFromCard(card)])
  }

  /** Takes the user into it. */
  async join({ game, game_group_info: info }: GameJoinLogicModel): Promise<void> {
    locator
      .maybeFind(AnalyticsManager)
      ?.event(AnalyticEvent.gameFromTazuriPin, { game_id: game?.gameId ?? '' })
    const groupId = info?.game_agora_group_id ?? ''
    await GameLauncher.join({
      game,
      groupId,
      parentGroupId: info?.parent_group_id,
      status: info?.game_status,
      joinTarget: {
        group_id: info?.game_group_id ?? '',
        agora_group_id: groupId,
        join_type: 'invitation',
        group_share_code: '',
        show_dialog: false,
      },
    })
  }

  private setGameList(games: readonly GameJoinLogicModel[]): void {
    this.gameList = games
  }
}

function updateFromCard(
  running: GameJoinLogicModel,
  { game_member_count = 0, game }: GameCardInfo,
): GameJoinLogicModel {
  return {
    ...running,
    game: { ...running.game, gameMaxMember: game?.gameMaxMember },
    game_group_info: { ...running.game_group_info!, game_member_count },
  }
}

/** What the card doesn't tell has its usual value. */
function runningGameFromCard({ game, ...card }: GameCardInfo): GameJoinLogicModel {
  const { owner_user, game_sub_group_id, game_sub_agora_group_id, game_members_info = [] } = card
  const owner = game_members_info.find(({ user_id }) => user_id === owner_user?.user_id)
  const running = GameJoinLogicModel.read({
    game_group_info: {
      ...card,
      game_group_id: game_sub_group_id,
      game_agora_group_id: game_sub_agora_group_id,
      game_id: game?.gameId,
    },
    owner_user: {
      user_id: owner_user?.user_id,
      username: owner_user?.user_name,
      avatar_url: owner?.avatar_url,
    },
  })!
  return { ...running, game }
}
