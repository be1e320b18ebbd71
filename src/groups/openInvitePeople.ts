import { showInfoToast } from '../core/feedback/toastUtil'
import { S } from '../l10n/S'
import type { GroupChat } from '../model/group/GroupChat'

/** Lets the user pick the people for a new group; undefined when they have made none. */
export async function openInvitePeople(): Promise<GroupChat | undefined> {
  showInfoToast(S.current.comingSoon)
  return undefined
}
