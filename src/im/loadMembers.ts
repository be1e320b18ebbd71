import { runInAction } from 'mobx'
import { ask } from '../core/api/ask'
import { currentUserId } from '../core/currentUserId'
import type { GroupChat } from '../model/group/GroupChat'
import { getGroupId, getGroupUsers } from '../model/group/groupEndpoints'
import type { GroupId } from '../model/group/ids'

let lastRequestId = 0
/** Id of the request that each group's members come from. */
const latestResponseIds = new WeakMap<GroupChat, number>()

/** Fetches the group's members. If that fails, the known members stay. */
export async function loadMembers(group: GroupChat) {
  const requestId = ++lastRequestId
  const { assistantName, assistantAvatar } = group
  const response = await ask(getGroupUsers, { group_id: group.imGroupId })
  const { data } = response
  const isOutdated = requestId < (latestResponseIds.get(group) ?? 0)
  if (!data || isOutdated) return response
  latestResponseIds.set(group, requestId)
  runInAction(() => {
    group.members = data.users
    const findCurrentUser = () => data.users.find(({ id }) => id === currentUserId())
    group.currentMember = data.current_user ?? group.currentMember ?? findCurrentUser()
    const { usernick, username, avatar_url = '' } = group.assistant ?? {}
    const hasNewerProfile = group.assistantName !== assistantName || group.assistantAvatar !== assistantAvatar
    if (group.assistant && !hasNewerProfile)
      group.setAssistantProfile(usernick || username || assistantName, avatar_url)
  })
  return response
}

/** Returns the back end's id of the group, which is fetched once. Empty if that fails. */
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
