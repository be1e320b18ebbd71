import { page } from '../core/navigator/page'
import type { GameCategory } from '../model/game/gameStates'
import type { ImGroupId } from '../model/group/ids'

interface Props {
  /** The group in whose conversation the game will be announced. It wants one half of the catalogue only. */
  parentGroupId?: ImGroupId
  title?: string
  category?: GameCategory
}

/** The catalogue of games. */
export const gameCenter = page<Props>(
  '/GameCenter',
  async () => (await import('../games/catalogue/GameCenter')).GameCenter,
)
