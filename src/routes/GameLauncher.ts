import { type ComponentType, createElement } from 'react'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ask } from '../core/api/ask'
import type { EndpointRequest } from '../core/api/endpoint'
import { isFinalResponse } from '../core/api/isFinalResponse'
import { isSuccessful } from '../core/api/isSuccessful'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showInfoToast } from '../core/feedback/toastUtil'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { AgoraLogic } from '../im/AgoraLogic'
import { gamesInPlay } from '../im/GamesInPlay'
import { errorMessageFor, firstTextField } from '../l10n/errorMessageFor'
import { S } from '../l10n/S'
import type { Game } from '../model/game/Game'
import type { GameModel } from '../model/game/gameCalls'
import type { GroupChat } from '../model/group/GroupChat'
import { GroupType } from '../model/group/GroupExtension'
import type { ImGroupId } from '../model/group/ids'
import { joinGameGroup } from '../model/group/memberCalls'
import type { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { TeenModeLogic } from '../user/TeenModeLogic'
import { createGameOnce, markGameOpened } from './createGameOnce'
import { GameUtil } from './GameUtil'
import { type GameRoomProps, groupChatGamePage, teenModeDialog } from './pages'

type JoinTarget = Omit<EndpointRequest<typeof joinGameGroup.request>, 'user_infos'>

interface RunningGame extends GameRoomProps {
  /** 2 when it is over. */
  status: number | undefined
  joinTarget: JoinTarget
}

interface CreateGameOptions {
  gameId: string
  /** The game is announced in its conversation. */
  parentGroupId?: ImGroupId | undefined
  /** Friends are about to be invited, and the user sees a spinner until there is something to send them. */
  isForInviting?: boolean
  /** The user wants to play, and not to begin anew: what they play alone already goes on. */
  canResume?: boolean
  /** Before the user is led to the plans, for want of credits or of a plan. */
  beforeUpgradePrompt?: () => Promise<void> | void
  /** In place of a notice: no answer has come, and whoever wants the game asks again with the network. */
  onNoResponse?: () => void
}

interface CreatedGame extends GameModel {
  /** It was there before, and goes on. */
  isResumed?: boolean | undefined
}

/** A second tap comes easily before the first one shows. */
const joinDebounceMs = 1000
/** Nothing else can be done meanwhile. */
const joinTimeout = 10_000
const lastJoinTimes = new Map<string, number>()

/** The one way into a game: whatever leads to a game opens, joins and makes it here, and teen mode is asked here. */
export const GameLauncher = {
  /** Not every game is for teens. */
  isBlockedByTeenMode: (game: Game | undefined): boolean =>
    game !== undefined &&
    locator.maybeFind(TeenModeLogic)?.isOpen === true &&
    gamesInPlay().isRestrictedForTeens(game),

  /** Says that teen mode is in the way, if it is. */
  showTeenModeBlock(game: Game | undefined): boolean {
    const isWithheld = GameLauncher.isBlockedByTeenMode(game)
    if (isWithheld) void teenModeDialog.open({ status: 'disable' })
    return isWithheld
  },

  filtrateGameListForTeenMode: <G extends Game>(games: readonly G[]): G[] =>
    games.filter((game) => !GameLauncher.isBlockedByTeenMode(game)),

  /** The room of a group that plays a game. */
  getRoomProps: ({ imGroupId, name, gameInfo, extension }: GroupChat): GameRoomProps => ({
    groupId: imGroupId,
    parentGroupId: extension.parent_group_id,
    game: { gameName: name, ...gameInfo },
  }),

  /** Opens the room; resolves when it is closed. */
  async open(room: GameRoomProps): Promise<void> {
    if (GameLauncher.showTeenModeBlock(room.game)) return
    if (room.groupId) markGameOpened(room.groupId)
    if (room.pushType === 1) await groupChatGamePage.openReplacingTop(room)
    else await groupChatGamePage.open(room)
  },

  /** The room for a page that is open already, as after a reload; undefined when teen mode is in the way. */
  async loadRoomView(room: GameRoomProps): Promise<ComponentType | undefined> {
    if (GameLauncher.isBlockedByTeenMode(room.game)) return undefined
    const { GroupChatGamePage } = await import('../games/room/GroupChatGamePage')
    return () => createElement(GroupChatGamePage, room)
  },

  /** From the card of a game: to where the user plays it already. In a group one begins anew, with those who are there. */
  goToGameChat(event: AnalyticEvent, game: Game, parentGroupId: ImGroupId = ''): void {
    const { gameId = '' } = game
    void GameLauncher.open({ game, parentGroupId, groupId: parentGroupId ? '' : findSoloGameGroup(gameId) })
    locator.maybeFind(AnalyticsManager)?.event(event, { game_id: gameId })
  },

  /** Takes the user into a game that others play; whether there is room for them is the back end's to say. */
  async join({ status, joinTarget, ...room }: RunningGame): Promise<void> {
    if (status === 2) return showInfoToast(S.current.game + S.current.ended)
    if (GameLauncher.showTeenModeBlock(room.game)) return
    if (Math.abs(Date.now() - (lastJoinTimes.get(room.groupId) ?? 0)) < joinDebounceMs) return
    lastJoinTimes.set(room.groupId, Date.now())
    const page = navigator.top
    const reply = await LoadingUtil.showWhile(GameLauncher.requestJoin(joinTarget), 3)
    // Whoever has gone back meanwhile is elsewhere now.
    if (navigator.top !== page) return
    if (isSuccessful(reply)) await GameLauncher.open(room)
    else showFailToast(errorMessageFor(reply))
  },

  requestJoin(place: JoinTarget) {
    const { registrationCredential, authType } = locator.find(StorageService).getUserInfoData()
    const user = { registration_credential: registrationCredential, auth_type: authType }
    return ask({ ...joinGameGroup, timeout: joinTimeout }, { ...place, user_infos: [user] })
  },

  /**
   * Makes the group in which a game is played, which can take more than a minute. Undefined when there is none: the
   * user has been told why.
   */
  async createOrResumeGame({
    gameId,
    parentGroupId,
    isForInviting = false,
    canResume = false,
    beforeUpgradePrompt,
    onNoResponse,
  }: CreateGameOptions): Promise<CreatedGame | undefined> {
    const making = createGameOnce(
      {
        ...(isForInviting ? { source: '2', group_type: GroupType.game } : { source: 2 }),
        is_pre_existing_artifact: false,
        cardinality: 1,
        game_id: gameId,
        game_experience: false,
        is_user_profile: true,
        parent_agora_group_id: parentGroupId || undefined,
      },
      canResume && !parentGroupId,
    )
    const { status, data, body, isResumed } = await (isForInviting
      ? LoadingUtil.showWhile(making, 3)
      : making)
    if (!data) {
      if (onNoResponse && !isFinalResponse({ status })) onNoResponse()
      else showFailToast(firstTextField(body, 'message', 'detail') ?? S.current.systemBusyPleaseTryAgain)
      return undefined
    }
    if (data.payment_type !== 'play_now') {
      await beforeUpgradePrompt?.()
      if (data.payment_type === 'insufficient_points') showInfoToast(S.current.insufficientCredits)
      void GameUtil.navigateByCode(data.payment_type)
      return undefined
    }
    if (!parentGroupId) gamesInPlay().setGroupId(gameId, data.third_chat_group_id)
    else if (!isForInviting) {
      const colors = { textColor: '#ffffff', backgroundColor: '#33343a' }
      showInfoToast(S.current.gameCardSharedToTheGroupAnyoneCanJoinAnytime, colors)
    }
    return { ...data, isResumed }
  },
}

/** Where the user plays this game alone. Of a group that the list of chats lacks, `make` asks the messaging service. */
function findSoloGameGroup(gameId: string): ImGroupId {
  const place = gamesInPlay().getGroupId(gameId)
  const agora = locator.maybeFind(AgoraLogic)
  const isListed = !agora?.listLoaded || agora.conversationList.some(({ imGroupId }) => imGroupId === place)
  return isListed ? place : ''
}
