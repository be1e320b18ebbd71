import { type ComponentType, createElement } from 'react'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ask } from '../core/api/ask'
import type { EndpointRequest } from '../core/api/endpoint'
import { isRetryable } from '../core/api/isRetryable'
import { isSuccessful } from '../core/api/isSuccessful'
import { LoadingUtil, LoadStayType } from '../core/feedback/LoadingUtil'
import { showFailToast, showInfoToast } from '../core/feedback/toastUtil'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { AgoraLogic } from '../im/AgoraLogic'
import { soloGames } from '../im/SoloGames'
import { errorMessageFor, findFirstText } from '../l10n/errorMessageFor'
import { S } from '../l10n/S'
import type { Game } from '../model/game/Game'
import type { GameModel } from '../model/game/gameEndpoints'
import { gameStateFromStatus } from '../model/game/gameStates'
import type { GroupChat } from '../model/group/GroupChat'
import { GroupType } from '../model/group/GroupExtension'
import type { ImGroupId } from '../model/group/ids'
import { joinGameGroup } from '../model/group/memberEndpoints'
import type { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { TeenModeLogic } from '../user/TeenModeLogic'
import { createGameOnce, excludeFromLostGames } from './createGameOnce'
import { GameUtil } from './GameUtil'
import { type GameRoomProps, gameRoomPage, teenModeDialog } from './pages'

type JoinTarget = Omit<EndpointRequest<typeof joinGameGroup.request>, 'user_infos'>

interface RunningGame extends GameRoomProps {
  /** See `gameStateFromStatus`. */
  status: number | undefined
  joinTarget: JoinTarget
}

interface CreateGameOptions {
  gameId: string
  /** The group in whose conversation the game is announced. */
  parentGroupId?: ImGroupId | undefined
  /** The user wants to invite friends to the game and sees a spinner until it exists. */
  isForInviting?: boolean
  /** Resumes the user's solo game, if there is one, instead of creating another. */
  canResume?: boolean
  /** Called before the plans page opens because the user lacks credits or a plan. */
  beforeUpgradePrompt?: () => Promise<void> | void
  /** Called instead of showing an error if no final response arrived, so that the caller can retry. */
  onNoResponse?: () => void
}

interface CreatedGame extends GameModel {
  /** True if the game already existed. */
  isResumed?: boolean | undefined
}

/** Ignores a second tap on the same game before the first one has a visible effect. */
const joinDebounceMs = 1000
/** In ms. Shorter than usual, because a loading overlay blocks the screen meanwhile. */
const joinTimeout = 10_000
const lastJoinTimes = new Map<string, number>()

/** Opens, joins and creates games. Everything that leads to a game goes through here, so that teen mode is enforced. */
export const GameLauncher = {
  isBlockedByTeenMode: (game: Game | undefined): boolean =>
    game !== undefined &&
    locator.maybeFind(TeenModeLogic)?.isOpen === true &&
    soloGames().isRestrictedForTeens(game),

  /** If teen mode blocks the game, tells the user and returns true. */
  showNoticeIfBlockedByTeenMode(game: Game | undefined): boolean {
    const isBlocked = GameLauncher.isBlockedByTeenMode(game)
    if (isBlocked) void teenModeDialog.open({ status: 'disable' })
    return isBlocked
  },

  filtrateGameListForTeenMode: <G extends Game>(games: readonly G[]): G[] =>
    games.filter((game) => !GameLauncher.isBlockedByTeenMode(game)),

  /** The room's props for a group that was created for a game. */
  getRoomProps: ({ imGroupId, name, gameInfo, extension }: GroupChat): GameRoomProps => ({
    groupId: imGroupId,
    parentGroupId: extension.parent_group_id,
    game: { gameName: name, ...gameInfo },
  }),

  /** Resolves when the room is closed. */
  async open(room: GameRoomProps): Promise<void> {
    if (GameLauncher.showNoticeIfBlockedByTeenMode(room.game)) return
    if (room.groupId) excludeFromLostGames(room.groupId)
    const replacesRoom = room.pushType === 1
    if (replacesRoom) await gameRoomPage.openReplacingTop(room)
    else await gameRoomPage.open(room)
  },

  /** The room's view for a page that is already open, e.g. after a reload. Undefined if teen mode blocks the game. */
  async loadRoomView(room: GameRoomProps): Promise<ComponentType | undefined> {
    if (GameLauncher.isBlockedByTeenMode(room.game)) return undefined
    const { GroupChatGamePage } = await import('../games/room/GroupChatGamePage')
    return () => createElement(GroupChatGamePage, room)
  },

  /**
   * Opens a game from the catalog: the user's solo game if there is one. In a group, a new game starts every time.
   */
  goToGameChat(event: AnalyticEvent, game: Game, parentGroupId: ImGroupId = ''): void {
    const { gameId = '' } = game
    const groupId = parentGroupId ? '' : findSoloGameGroup(gameId)
    void GameLauncher.open({ game, parentGroupId, groupId })
    locator.maybeFind(AnalyticsManager)?.event(event, { game_id: gameId })
  },

  /** Joins a running game, if the back end allows it. */
  async join({ status, joinTarget, ...room }: RunningGame): Promise<void> {
    const isFinished = status !== undefined && gameStateFromStatus(status) === 'finished'
    if (isFinished) return showInfoToast(S.current.game + S.current.ended)
    if (GameLauncher.showNoticeIfBlockedByTeenMode(room.game)) return
    const wasJustTapped = Math.abs(Date.now() - (lastJoinTimes.get(room.groupId) ?? 0)) < joinDebounceMs
    if (wasJustTapped) return
    lastJoinTimes.set(room.groupId, Date.now())
    const page = navigator.top
    const response = await LoadingUtil.showWhile(GameLauncher.requestJoin(joinTarget), LoadStayType.spinner)
    // The user has left the page meanwhile.
    if (navigator.top !== page) return
    if (isSuccessful(response)) await GameLauncher.open(room)
    else showFailToast(errorMessageFor(response))
  },

  requestJoin(joinTarget: JoinTarget) {
    const { registrationCredential, authType } = locator.find(StorageService).getUserInfoData()
    const user = { registration_credential: registrationCredential, auth_type: authType }
    return ask({ ...joinGameGroup, timeout: joinTimeout }, { ...joinTarget, user_infos: [user] })
  },

  /**
   * Creates the group in which a game is played, which can take more than a minute. If that fails, tells the user why
   * and returns undefined.
   */
  async createOrResumeGame({
    gameId,
    parentGroupId,
    isForInviting = false,
    canResume = false,
    beforeUpgradePrompt,
    onNoResponse,
  }: CreateGameOptions): Promise<CreatedGame | undefined> {
    const creation = createGameOnce(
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
      ? LoadingUtil.showWhile(creation, LoadStayType.spinner)
      : creation)
    if (!data) {
      if (onNoResponse && isRetryable({ status })) onNoResponse()
      else showFailToast(findFirstText(body, 'message', 'detail') ?? S.current.systemBusyPleaseTryAgain)
      return undefined
    }
    if (data.payment_type !== 'play_now') {
      await beforeUpgradePrompt?.()
      if (data.payment_type === 'insufficient_points') showInfoToast(S.current.insufficientCredits)
      void GameUtil.navigateByCode(data.payment_type)
      return undefined
    }
    if (!parentGroupId) soloGames().setGroupId(gameId, data.third_chat_group_id)
    else if (!isForInviting) {
      const colors = { textColor: '#ffffff', backgroundColor: '#33343a' }
      showInfoToast(S.current.gameCardSharedToTheGroupAnyoneCanJoinAnytime, colors)
    }
    return { ...data, isResumed }
  },
}

/**
 * The group of the user's solo game, or an empty string if it isn't in the list of chats: `createOrResumeGame` then
 * asks the messaging service for it.
 */
function findSoloGameGroup(gameId: string): ImGroupId {
  const groupId = soloGames().getGroupId(gameId)
  const agora = locator.maybeFind(AgoraLogic)
  const mayBeListed =
    !agora?.listLoaded || agora.conversationList.some(({ imGroupId }) => imGroupId === groupId)
  return mayBeListed ? groupId : ''
}
