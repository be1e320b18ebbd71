import { showInfoToast } from '../core/feedback/toastUtil'
import { S } from '../l10n/S'

export interface NewGroup {
  imGroupId: string
  name: string
}

/** Lets the user pick the people for a new group; undefined when they have made none. */
export async function openInvitePeople(): Promise<NewGroup | undefined> {
  showInfoToast(S.current.comingSoon)
  return undefined
}
