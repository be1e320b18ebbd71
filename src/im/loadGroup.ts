import { runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import { currentUserId } from '../core/currentUserId'
import type { GroupChat } from '../model/group/GroupChat'
import { getGroupId, getGroupUsers } from '../model/group/groupCalls'
import type { GroupId } from '../model/group/ids'

let lastRequestId = 0
/** By group: which of all questions its members come from. */
const latestResponseIds = new WeakMap<GroupChat, number>()

/** Asks who is in the group. When the back end can't say, those who were known stay. */
export async function loadMembers(group: GroupChat) {
  const question = ++lastRequestId
  const { assistantName, assistantAvatar } = group
  const reply = await ask(getGroupUsers, { group_id: group.imGroupId })
  const { data } = reply
  // Somebody has asked later, and knows already.
  if (!data || question < (latestResponseIds.get(group) ?? 0)) return reply
  latestResponseIds.set(group, question)
  runInAction(() => {
    group.members = data.users
    const own = () => data.users.find(({ id }) => id === currentUserId())
    group.currentMember = data.current_user ?? group.currentMember ?? own()
    const { usernick, username, avatar_url = '' } = group.assistant ?? {}
    const isRenamed = group.assistantName !== assistantName || group.assistantAvatar !== assistantAvatar
    if (group.assistant && !isRenamed)
      group.setAssistantProfile(usernick || username || assistantName, avatar_url)
  })
  return reply
}

/** The back end's id of the group, which it has to be asked for once. Empty when it can't say. */
export async function fetchGroupId(group: GroupChat): Promise<GroupId> {
  if (group.groupId) return group.groupId
  const { imGroupId } = group
  const { data } = await ask(getGroupId, {
    third_chat_group_id: imGroupId,
    third_audio_group_id: imGroupId,
  })
  runInAction(() => {
    group.groupId = data?.group_id
  })
  return data?.group_id ?? ''
}
