import { page } from '../core/navigator/page'

/** Here people give the games a picture of themselves. */
export const createGameCharacterPage = page(
  '/CreateGameCharacterPage',
  async () => (await import('./character/CreateGameCharacterPage')).CreateGameCharacterPage,
)
