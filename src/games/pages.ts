import { page } from '../core/navigator/page'
import type { GameSettingsSharePageType } from '../model/game/gameStates'
import type { GroupUserBean } from '../model/person/GroupUserBean'
import type { GameJoinLogic } from './GameJoinLogic'

export interface GameSettingsSheetProps {
  /** "share" hides the sound settings. */
  pageType: GameSettingsSharePageType
  gameId: string
  gameName: string
  gameIntroduction: string
  gameSettingIcon: string
  /** Number of interactions. Hidden if 0. */
  gameNum: number
  /** The code, if already loaded. Changes if the game ends while the sheet is open: friends then join the next game. */
  getShareCode: () => string | undefined
  /** Shows an error and resolves to an empty string on failure. */
  fetchShareCode: () => Promise<string>
  onRestart: () => void
  onShared: () => void
}

/** Sound settings of a game, and ways to invite friends. */
export const gameSettingsSheet = page<GameSettingsSheetProps>(
  '/GameSettingsBottomSheet',
  async () => (await import('./settings/GameSettingsBottomSheet')).GameSettingsBottomSheet,
  { kind: 'sheet' },
)

export const runningGamesPage = page<{ games: GameJoinLogic }>(
  '/GroupChatGameJoinList',
  async () => (await import('./running/GroupChatGameJoinList')).GroupChatGameJoinList,
)

/** Takes a portrait. Resolves to the photo's local path, or to undefined if the user took none. */
export const selfieCameraPage = page<object, string>(
  '/FaceAuthCameraPage',
  async () => (await import('./character/FaceAuthCameraPage')).FaceAuthCameraPage,
)

export interface PlayerOnlineSheetProps {
  members: readonly GroupUserBean[]
  maxMember: number
  onInvite: () => void
}

export const playerListSheet = page<PlayerOnlineSheetProps>(
  '/PlayerOnlineSheet',
  async () => (await import('./room/PlayerOnlineSheet')).PlayerOnlineSheet,
  {
    kind: 'sheet',
  },
)
