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
  group.isBeingLeft = group_id !== ''
  const reply = await ask(quitGroup, { group_id })
  if (!mayBeDone(reply) && !isDone(reply)) group.isBeingLeft = false
  return reply
}
