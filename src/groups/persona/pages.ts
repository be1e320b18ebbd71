import { page } from '../../core/navigator/page'
import type { GroupChat } from '../../model/group/GroupChat'
import type { PersonaSide } from './personaSides'

/** Chooses one side of the assistant's character in a group. */
export const personaChoicePage = page<{ group: GroupChat; side: PersonaSide }>(
  '/ZorviPersonSelectListPage',
  async () => (await import('./ZorviPersonSelectListPage')).ZorviPersonSelectListPage,
)

/** All sides of the assistant's character in a group, and the way back to none. */
export const zorviPersonaListPage = page<{ group: GroupChat }>(
  '/ZorviPersonaListPage',
  async () => (await import('./ZorviPersonaListPage')).ZorviPersonaListPage,
)

/** Gives the assistant a name and a picture in a group. */
export const zorviInfoEditPage = page<{ group: GroupChat }>(
  '/ZorviInfoEditPage',
  async () => (await import('./ZorviInfoEditPage')).ZorviInfoEditPage,
)
