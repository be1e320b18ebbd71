import type { ApiResponse } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isOutcomeUnknown } from '../core/api/isOutcomeUnknown'
import { isSuccessful } from '../core/api/isSuccessful'
import { fetchGroupId } from '../im/loadGroup'
import type { GroupChat } from '../model/group/GroupChat'
import { quitGroup } from '../model/group/memberCalls'

/** The messaging service then tells that the user has left, and the group goes. That may take a while. */
export async function leaveGroup(group: GroupChat): Promise<ApiResponse> {
  const group_id = await fetchGroupId(group)
  const mayBeLeft = group.isLeaving
  group.isLeaving = group_id !== ''
  const reply = await ask(quitGroup, { group_id })
  // No refusal undoes an earlier attempt whose answer got lost: it may just say that the user has left.
  if (!isOutcomeUnknown(reply) && !isSuccessful(reply)) group.isLeaving &&= mayBeLeft
  return reply
}
