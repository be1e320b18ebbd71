/*
 * Removes games flagged `gameIsTeenMode` while teen mode is on, which counts as off when no
 * `TeenModeLogic` is registered.
 */
import { locator } from '../core/ServiceLocator'
import { TeenModeLogic } from '../user/TeenModeLogic'

export const isTeenModeOn = (): boolean =>
  locator.isRegistered(TeenModeLogic) && locator.find(TeenModeLogic).isOpen

/** Teens don't see every game. */
export function filtrateGameListForTeenMode<Game extends { gameIsTeenMode?: boolean }>(
  games: readonly Game[],
): Game[] {
  // Games without the flag stay, and both branches return a new array.
  return isTeenModeOn() ? games.filter((game) => game.gameIsTeenMode !== true) : [...games]
}
