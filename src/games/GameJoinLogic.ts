import { action, makeObservable, observableRef } from 'mobx'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ask } from '../core/api/ask'
import { eventBus } from '../core/EventBus'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showInfoToast } from '../core/feedback/toastUtil'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { failureText } from '../l10n/failureText'
import { S } from '../l10n/S'
import { GameCardEvent } from '../model/game/GameCardEvent'
import type { GameCardInfo } from '../model/game/GameCardInfo'
import { RunningGame } from '../model/game/GameInfoModel'
import { getGroupGameInfo } from '../model/game/gameCalls'
import type { GroupChat } from '../model/group/GroupChat'
import { joinGameGroup } from '../model/group/memberCalls'
import { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { groupChatGamePage, teenModeDialog } from '../routes/pages'
import { isTeenModeOn } from './filtrateGameListForTeenMode'

/** The games that run in one group, for as long as its conversation is open. */
export class GameJoinLogic {
  gameList: readonly RunningGame[] = []

  constructor(private readonly group: GroupChat) {
    makeObservable<this, 'show'>(this, { gameList: observableRef, show: action })
  }

  /** Returns the way to stop. */
  open(): () => void {
    void this.loadData()
    return eventBus.on(GameCardEvent, ({ card, isNew }) => this.updateGameInfo(card, isNew))
  }

  async loadData(): Promise<void> {
    const { answer } = await ask(getGroupGameInfo, { agora_group_id: this.group.imGroupId })
    if (answer) this.show(answer.data)
  }

  /** A card in a conversation says how a game stands; a new one tells of a new game. */
  updateGameInfo(card: GameCardInfo, isNew: boolean): void {
    const id = card.game_sub_group_id
    const isListed = this.gameList.some(({ game_group_info: info }) => info?.game_group_id === id)
    const updated = this.gameList.map((each) =>
      each.game_group_info?.game_group_id === id ? updatedBy(each, card) : each,
    )
    this.show(
      updated.filter(({ game_group_info: info }) => info?.game_group_id !== id || card.game_status !== 2),
    )
    const isHere = card.game_parent_group_id !== undefined && card.game_parent_group_id === this.group.groupId
    if (isNew && isHere && !isListed) this.show([...this.gameList, gameOf(card)])
  }

  /** Takes the user into the game; whether there is room for them is the back end's to say. */
  async join({ game, game_group_info: info }: RunningGame): Promise<void> {
    const { game_id: gameId = '', game_name: title } = game ?? {}
    locator.maybeFind(AnalyticsManager)?.event(AnalyticEvent.gameFromTazuriPin, { game_id: gameId })
    if (info?.game_status === 2) return showInfoToast(`${S.current.game}${S.current.ended}`)
    if (game?.game_is_teen_mode && isTeenModeOn()) return void teenModeDialog.open({ status: 'disable' })

    const { registrationCredential = '', authType = '' } = locator.find(StorageService).getUserInfoData()
    const groupId = info?.game_agora_group_id ?? ''
    LoadingUtil.show(3)
    const reply = await ask(joinGameGroup, {
      group_id: info?.game_group_id ?? '',
      agora_group_id: groupId,
      user_infos: [{ registration_credential: registrationCredential, auth_type: authType }],
      join_type: 'invitation',
      group_share_code: '',
      show_dialog: false,
    })
    LoadingUtil.dismiss()
    if (!reply.answer) return showInfoToast(failureText(reply))
    const parentGroupId = info?.parent_group_id ?? ''
    void groupChatGamePage.open({ title: title || S.current.game, groupId, parentGroupId, gameId })
  }

  private show(games: readonly RunningGame[]): void {
    this.gameList = games
  }
}

function updatedBy(running: RunningGame, { game_member_count = 0, game }: GameCardInfo): RunningGame {
  return {
    ...running,
    game: { ...running.game!, game_max_member: game?.game_max_member ?? 0 },
    game_group_info: { ...running.game_group_info!, game_member_count },
  }
}

/** What the card doesn't tell has its usual value. */
function gameOf(card: GameCardInfo): RunningGame {
  const { game, owner_user, game_sub_group_id, game_sub_agora_group_id } = card
  return RunningGame.read({
    game: { ...game, game_billing_type: 2 },
    game_group_info: {
      ...card,
      game_group_id: game_sub_group_id,
      game_agora_group_id: game_sub_agora_group_id,
      game_id: game?.game_id,
    },
    owner_user: { user_id: owner_user?.user_id, username: owner_user?.user_name },
  })!
}
