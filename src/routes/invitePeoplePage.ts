import { page } from '../core/navigator/page'
import type { GroupChat } from '../model/group/GroupChat'

/** Lets the user pick people: for this group, or for a new one, with which the page closes then. */
export const invitePeoplePage = page<{ group?: GroupChat }, GroupChat>(
  '/InvitePeople',
  async () => (await import('../groups/inviting/InvitePeople')).InvitePeople,
)
