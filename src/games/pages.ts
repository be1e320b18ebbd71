import { page } from '../core/navigator/page'
import type { GameSettingsSharePageType } from '../model/game/gameStates'
import type { GroupUserBean } from '../model/person/GroupUserBean'
import type { GameJoinLogic } from './GameJoinLogic'

export interface GameSettingsSheetProps {
  /** "share" leaves the switches out. */
  pageType: GameSettingsSharePageType
  gameId: string
  gameName: string
  gameIntroduction: string
  gameSettingIcon: string
  /** How often it has been played. */
  gameNum: number
  /** As far as it is known: the story may end while the sheet is open, and friends are invited to the next one then. */
  getShareCode: () => string | undefined
  /** Empty when there is none; the user has been told why. */
  fetchShareCode: () => Promise<string>
  onRestart: () => void
  onShared: () => void
}

/** The sound of a game, and how friends come to it. */
export const gameSettingsSheet = page<GameSettingsSheetProps>(
  '/GameSettingsBottomSheet',
  async () => (await import('./settings/GameSettingsBottomSheet')).GameSettingsBottomSheet,
  { kind: 'sheet' },
)

/** The games that go on in a group. */
export const runningGamesPage = page<{ games: GameJoinLogic }>(
  '/GroupChatGameJoinList',
  async () => (await import('./running/GroupChatGameJoinList')).GroupChatGameJoinList,
)

/** Takes a portrait. Resolves to the photo's local path, or to undefined when there is none. */
export const faceAuthCameraPage = page<object, string>(
  '/FaceAuthCameraPage',
  async () => (await import('./character/FaceAuthCameraPage')).FaceAuthCameraPage,
)

export interface PlayerOnlineSheetProps {
  members: readonly GroupUserBean[]
  maxMember: number
  onInvite: () => void
}

/** Who plays. */
export const playerOnlineSheet = page<PlayerOnlineSheetProps>(
  '/PlayerOnlineSheet',
  async () => (await import('./room/PlayerOnlineSheet')).PlayerOnlineSheet,
  {
    kind: 'sheet',
  },
)
