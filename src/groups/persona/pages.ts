import { page } from '../../core/navigator/page'
import type { GroupChat } from '../../model/group/GroupChat'
import type { PersonaSide } from './personaSides'

/** Chooses one side of the assistant's character in a group. */
export const personaChoicePage = page<{ group: GroupChat; side: PersonaSide }>(
  '/ZorviPersonSelectListPage',
  async () => (await import('./ZorviPersonSelectListPage')).ZorviPersonSelectListPage,
)

/** Gives the assistant a name and a picture in a group. */
export const zorviInfoEditPage = page<{ group: GroupChat }>(
  '/ZorviInfoEditPage',
  async () => (await import('./ZorviInfoEditPage')).ZorviInfoEditPage,
)
