import { page } from '../core/navigator/page'
import type { GroupChat } from '../model/group/GroupChat'

/** A group's settings. */
export const groupSetPage = page<{ group: GroupChat }>(
  '/GroupSetPage',
  async () => (await import('../groups/settings/GroupSetPage')).GroupSetPage,
)
