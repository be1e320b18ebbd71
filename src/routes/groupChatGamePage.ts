import { page } from '../core/navigator/page'
import type { ImGroupId } from '../model/group/ids'

/** What is known of a game before its group can be asked. */
export interface GameRoomProps {
  title: string
  /** Empty when the room has to make the game's group first. */
  groupId: ImGroupId
  /** The group in whose conversation the game is announced. */
  parentGroupId?: ImGroupId
  gameId?: string
  gameIntroduction?: string
  gameBgIcon?: string
  gameBgMusic?: string
  gameBgVideo?: string
  gameSettingIcon?: string
  gameName?: string
  gameNum?: number
  maxMember?: number
  /** 1 when it takes the place of another room, whose music goes on. */
  pushType?: 0 | 1
}

/** Where a game is played. */
export const groupChatGamePage = page<GameRoomProps>(
  '/GroupChatGamePage',
  async () => (await import('../games/room/GroupChatGamePage')).GroupChatGamePage,
)
