import { page } from '../core/navigator/page'
import type { GameSettingsSharePageType } from '../model/game/gameStates'

export interface GameSettings {
  /** "share" leaves the switches out. */
  pageType: GameSettingsSharePageType
  gameId: string
  gameName: string
  gameIntroduction: string
  gameSettingIcon: string
  /** How often it has been played. */
  gameNum: number
  /** Empty when there is none; the user has been told why. */
  findShareCode: () => Promise<string>
  onRestart: () => void
  onShared?: () => void
}

/** The sound of a game, and how friends come to it. */
export const gameSettingsSheet = page<GameSettings>(
  '/GameSettingsBottomSheet',
  async () => (await import('./settings/GameSettingsBottomSheet')).GameSettingsBottomSheet,
  { kind: 'sheet' },
)
