import { call } from '../../core/api/call'
import { flag, listOf, recordOf, required, strictly, text } from '../../core/json/Codec'
import { GroupUserBean } from '../person/GroupUserBean'
import { GroupSetInfo } from './GroupSetInfo'
import { imGroupId } from './ids'

export const getGroupInfo = call(
  'POST',
  '/api/group_chat/get_group_info',
  { third_chat_group_id: imGroupId },
  strictly(recordOf({ success: flag, message: text, data: GroupSetInfo })),
)

/** Also the assistant, under the id "0". */
export const getGroupUsers = call(
  'GET',
  '/api/group_chat/group_users',
  { group_id: imGroupId },
  strictly(recordOf({ users: required(listOf(GroupUserBean, { most: 5000 })), current_user: GroupUserBean })),
)
