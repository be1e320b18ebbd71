import { type ComponentType, createElement } from 'react'
import { AnalyticsManager } from '../core/AnalyticsManager'
import { ask } from '../core/api/ask'
import type { Question } from '../core/api/call'
import { isAnswered } from '../core/api/isAnswered'
import { isDone } from '../core/api/isDone'
import { LoadingUtil } from '../core/feedback/LoadingUtil'
import { showFailToast, showInfoToast } from '../core/feedback/toastUtil'
import { navigator } from '../core/navigator/Navigator'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import { AgoraLogic } from '../im/AgoraLogic'
import { gamesInPlay } from '../im/GamesInPlay'
import { failureText, wordsIn } from '../l10n/failureText'
import { S } from '../l10n/S'
import type { Game } from '../model/game/Game'
import type { GameModel } from '../model/game/gameCalls'
import type { GroupChat } from '../model/group/GroupChat'
import { GroupType } from '../model/group/GroupExtension'
import type { ImGroupId } from '../model/group/ids'
import { joinGameGroup } from '../model/group/memberCalls'
import type { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { TeenModeLogic } from '../user/TeenModeLogic'
import { GameUtil } from './GameUtil'
import { makeGameOnce, noteOpenedGame } from './makeGameOnce'
import { type GameRoomProps, groupChatGamePage, teenModeDialog } from './pages'

type Place = Omit<Question<typeof joinGameGroup.asked>, 'user_infos'>

interface RunningGame extends GameRoomProps {
  /** 2 when it is over. */
  status: number | undefined
  place: Place
}

interface GameWish {
  gameId: string
  /** The game is announced in its conversation. */
  parentGroupId?: ImGroupId | undefined
  /** Friends are about to be invited, and the user sees a spinner until there is something to send them. */
  isForFriends?: boolean
  /** The user wants to play, and not to begin anew: what they play alone already goes on. */
  mayGoOn?: boolean
  /** Before the user is led to the plans, for want of credits or of a plan. */
  beforeOffer?: () => Promise<void> | void
  /** In place of a notice: no answer has come, and whoever wants the game asks again with the network. */
  whenLost?: () => void
}

interface MadeGame extends GameModel {
  /** It was there before, and goes on. */
  isGoingOn?: boolean | undefined
}

/** A second tap comes easily before the first one shows. */
const pause = 1000
/** Nothing else can be done meanwhile. */
const patience = 10_000
const lastJoined = new Map<string, number>()

/** The one way into a game: whatever leads to a game opens, joins and makes it here, and teen mode is asked here. */
export const GameDoor = {
  /** Not every game is for teens. */
  isWithheld: (game: Game | undefined): boolean =>
    game !== undefined &&
    locator.maybeFind(TeenModeLogic)?.isOpen === true &&
    gamesInPlay().isKeptFromTeens(game),

  /** Says that teen mode is in the way, if it is. */
  refuses(game: Game | undefined): boolean {
    const isWithheld = GameDoor.isWithheld(game)
    if (isWithheld) void teenModeDialog.open({ status: 'disable' })
    return isWithheld
  },

  filtrateGameListForTeenMode: <G extends Game>(games: readonly G[]): G[] =>
    games.filter((game) => !GameDoor.isWithheld(game)),

  /** The room of a group that plays a game. */
  roomOf: ({ imGroupId, name, gameInfo, extension }: GroupChat): GameRoomProps => ({
    groupId: imGroupId,
    parentGroupId: extension.parent_group_id,
    game: { gameName: name, ...gameInfo },
  }),

  /** Opens the room; resolves when it is closed. */
  async open(room: GameRoomProps): Promise<void> {
    if (GameDoor.refuses(room.game)) return
    if (room.groupId) noteOpenedGame(room.groupId)
    if (room.pushType === 1) await groupChatGamePage.openInstead(room)
    else await groupChatGamePage.open(room)
  },

  /** The room for a page that is open already, as after a reload; undefined when teen mode is in the way. */
  async viewOf(room: GameRoomProps): Promise<ComponentType | undefined> {
    if (GameDoor.isWithheld(room.game)) return undefined
    const { GroupChatGamePage } = await import('../games/room/GroupChatGamePage')
    return () => createElement(GroupChatGamePage, room)
  },

  /** From the card of a game: to where the user plays it already. In a group one begins anew, with those who are there. */
  goToGameChat(event: AnalyticEvent, game: Game, parentGroupId: ImGroupId = ''): void {
    const { gameId = '' } = game
    void GameDoor.open({ game, parentGroupId, groupId: parentGroupId ? '' : placeOf(gameId) })
    locator.maybeFind(AnalyticsManager)?.event(event, { game_id: gameId })
  },

  /** Takes the user into a game that others play; whether there is room for them is the back end's to say. */
  async join({ status, place, ...room }: RunningGame): Promise<void> {
    if (status === 2) return showInfoToast(S.current.game + S.current.ended)
    if (GameDoor.refuses(room.game)) return
    if (Math.abs(Date.now() - (lastJoined.get(room.groupId) ?? 0)) < pause) return
    lastJoined.set(room.groupId, Date.now())
    const page = navigator.top
    const reply = await LoadingUtil.during(GameDoor.takePlace(place), 3)
    // Whoever has gone back meanwhile is elsewhere now.
    if (navigator.top !== page) return
    if (isDone(reply)) await GameDoor.open(room)
    else showFailToast(failureText(reply))
  },

  takePlace(place: Place) {
    const { registrationCredential, authType } = locator.find(StorageService).getUserInfoData()
    const user = { registration_credential: registrationCredential, auth_type: authType }
    return ask({ ...joinGameGroup, timeout: patience }, { ...place, user_infos: [user] })
  },

  /**
   * Makes the group in which a game is played, which can take more than a minute. Undefined when there is none: the
   * user has been told why.
   */
  async make({
    gameId,
    parentGroupId,
    isForFriends = false,
    mayGoOn = false,
    beforeOffer,
    whenLost,
  }: GameWish): Promise<MadeGame | undefined> {
    const making = makeGameOnce(
      {
        ...(isForFriends ? { source: '2', group_type: GroupType.game } : { source: 2 }),
        is_pre_existing_artifact: false,
        cardinality: 1,
        game_id: gameId,
        game_experience: false,
        is_user_profile: true,
        parent_agora_group_id: parentGroupId || undefined,
      },
      mayGoOn && !parentGroupId,
    )
    const { status, answer, body, isGoingOn } = await (isForFriends ? LoadingUtil.during(making, 3) : making)
    if (!answer) {
      if (whenLost && !isAnswered({ status })) whenLost()
      else showFailToast(wordsIn(body, 'message', 'detail') ?? S.current.systemBusyPleaseTryAgain)
      return undefined
    }
    if (answer.payment_type !== 'play_now') {
      await beforeOffer?.()
      if (answer.payment_type === 'insufficient_points') showInfoToast(S.current.insufficientCredits)
      void GameUtil.navigateByCode(answer.payment_type)
      return undefined
    }
    if (!parentGroupId) gamesInPlay().begin(gameId, answer.third_chat_group_id)
    else if (!isForFriends) {
      const colors = { textColor: '#ffffff', backgroundColor: '#33343a' }
      showInfoToast(S.current.gameCardSharedToTheGroupAnyoneCanJoinAnytime, colors)
    }
    return { ...answer, isGoingOn }
  },
}

/** Where the user plays this game alone. Of a group that the list of chats lacks, `make` asks the messaging service. */
function placeOf(gameId: string): ImGroupId {
  const place = gamesInPlay().groupOf(gameId)
  const agora = locator.maybeFind(AgoraLogic)
  const isListed = !agora?.listLoaded || agora.conversationList.some(({ imGroupId }) => imGroupId === place)
  return isListed ? place : ''
}
