import type { ApiReply } from '../core/ApiProvider'
import { ask } from '../core/api/ask'
import { isAnswered } from '../core/api/isAnswered'
import { isDone } from '../core/api/isDone'
import { groupIdOf } from '../im/loadGroup'
import type { GroupChat } from '../model/group/GroupChat'
import { quitGroup } from '../model/group/memberCalls'

/** The messaging service then tells that the user has left, and the group goes. That may take a while. */
export async function leaveGroup(group: GroupChat): Promise<ApiReply> {
  const group_id = await groupIdOf(group)
  const mayBeLeft = group.isBeingLeft
  group.isBeingLeft = group_id !== ''
  const reply = await ask(quitGroup, { group_id })
  if (isAnswered(reply) && !isDone(reply)) group.isBeingLeft = false
  // Too busy, the back end tells nothing of an earlier attempt.
  if (reply.status === 429) group.isBeingLeft &&= mayBeLeft
  return reply
}
