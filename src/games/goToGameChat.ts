import { AnalyticsManager } from '../core/AnalyticsManager'
import { locator } from '../core/ServiceLocator'
import type { GameListModel } from '../model/game/GameListModel'
import type { ImGroupId } from '../model/group/ids'
import type { AnalyticEvent } from '../platform/analytics/AnalyticEvent'
import { groupChatGamePage } from '../routes/pages'

interface Wish {
  /** Where the user plays it already; empty for a new game. */
  groupId: ImGroupId
  gameId: string
  gameName: string
  /** What is known of it already. */
  game?: GameListModel
  parentGroupId: ImGroupId
}

/** Opens the room of a game. */
export function goToGameChat(event: AnalyticEvent, { gameName, game, ...wish }: Wish): void {
  void groupChatGamePage.open({
    ...wish,
    title: gameName,
    ...(game && {
      gameSettingIcon: game.gameSettingImage ?? '',
      gameName: game.gameName ?? '',
      gameIntroduction: game.gameIntro ?? '',
      gameNum: game.gameActiveValue ?? 0,
      gameBgIcon: game.gameBackgroundImage ?? '',
      gameBgMusic: game.gameBgm ?? '',
      gameBgVideo: game.gameOpeningAnimation ?? '',
      maxMember: game.gameMaxMember ?? 0,
    }),
  })
  locator.maybeFind(AnalyticsManager)?.event(event, { game_id: wish.gameId })
}
