import type { ApiResponse } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isOutcomeUnknown } from '../core/api/isOutcomeUnknown'
import { isSuccessful } from '../core/api/isSuccessful'
import { fetchGroupId } from '../im/loadMembers'
import type { GroupChat } from '../model/group/GroupChat'
import { quitGroup } from '../model/group/memberEndpoints'

/**
 * Asks the back end to remove the user from the group, and resolves with its response. The group disappears once the
 * messaging service reports that the user has left, which may take a while.
 */
export async function requestToLeaveGroup(group: GroupChat): Promise<ApiResponse> {
  const group_id = await fetchGroupId(group)
  const wasLeaving = group.isLeaving
  group.isLeaving = group_id !== ''
  const response = await ask(quitGroup, { group_id })
  // If the response to an earlier attempt got lost, this error may just mean that the user has already left.
  if (!isOutcomeUnknown(response) && !isSuccessful(response)) group.isLeaving &&= wasLeaving
  return response
}
