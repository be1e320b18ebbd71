import { ask } from '../../core/api/ask'
import { createZorviGroup as create } from '../../model/group/groupEndpoints'
import { storedChatListState } from '../storedChatListState'

/** Returns the id of the user's own group with the assistant, which is created if necessary. Empty on failure. */
export async function createZorviGroup(): Promise<string> {
  const { data } = await ask(create, {
    source: 2,
    is_pre_existing_artifact: false,
    cardinality: 1,
    group_type: 0,
    group_name: 'Zorvi',
  })
  const { third_chat_group_id: imGroupId, cooperation_group_id: groupId } = data ?? {}
  if (!imGroupId) return ''
  storedChatListState.setUserZorviGroupId(imGroupId)
  if (groupId !== undefined) storedChatListState.setUserZorviSystemGroupId(imGroupId, groupId)
  return imGroupId
}
