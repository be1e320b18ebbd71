import type { ApiReply } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isDone } from '../core/api/isDone'
import { mayBeDone } from '../core/api/mayBeDone'
import { groupIdOf } from '../im/loadGroup'
import type { GroupChat } from '../model/group/GroupChat'
import { quitGroup } from '../model/group/memberCalls'

/** The messaging service then tells that the user has left, and the group goes. That may take a while. */
export async function leaveGroup(group: GroupChat): Promise<ApiReply> {
  const group_id = await groupIdOf(group)
  const mayBeLeft = group.isBeingLeft
  group.isBeingLeft = group_id !== ''
  const reply = await ask(quitGroup, { group_id })
  // No refusal undoes an earlier attempt whose answer got lost: it may just say that the user has left.
  if (!mayBeDone(reply) && !isDone(reply)) group.isBeingLeft &&= mayBeLeft
  return reply
}
