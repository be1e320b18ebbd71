/*
 * Turns a shared link into a group in up to two requests: one finds the group's id, unless the
 * link already has it, and the next loads the group. A loading indicator covers both, and a
 * missing id or group ends the process quietly.
 */
import { ask, type EndpointResponse } from '../../core/api/ask'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { navigator } from '../../core/navigator/Navigator'
import { getGroupInfo } from '../../model/group/groupEndpoints'
import { getOrCreateSharedProductGroup } from '../../model/product/productEndpoints'
import { openJoinedGroup } from '../../routes/openJoinedGroup'
import { linkPath } from './linkPath'

/**
 * Follows a link to something that the assistant has created: opens the group in which the back end finds it. Users
 * without access to that group stay where they are.
 */
export async function openSharedProductGroup(
  link: string,
  { onNetworkError = () => {} } = {},
): Promise<void> {
  const query = new URL(link).searchParams
  // Takes the segment after /filter/, so /filter/z/more gives z. Without that segment the id is
  // empty, and fetchGroupId sends no request.
  const conversationId = /\/filter\/([^/]*)/.exec(linkPath(link))?.[1]?.trim() ?? ''
  const sharerId = query.get('userid') ?? ''
  const isStillHere = navigator.createStillHereCheck()
  // A missing status means that no response came, which is reported to the caller. Error responses
  // with a status are not reported; they merely yield no group unless they carry data.
  const dataOrReportError = <Data>({ status, data }: EndpointResponse<{ data?: Data }>): Data | undefined => {
    if (!status) onNetworkError()
    return data?.data
  }
  const fetchGroupId = async (conversation_id: string, sharer_user_id: string) => {
    if (!conversation_id || !sharer_user_id) return undefined
    return dataOrReportError(
      await ask(getOrCreateSharedProductGroup, { conversation_id, sharer_user_id, mode: '99' }),
    )?.group_id
  }
  const findGroup = async () => {
    // Uses || so that an empty group_id also falls back to the lookup.
    const groupId = query.get('group_id') || (await fetchGroupId(conversationId, sharerId))
    return groupId ? dataOrReportError(await ask(getGroupInfo, { group_id: groupId })) : undefined
  }
  const group = await LoadingUtil.showWhile(findGroup())
  if (group) await openJoinedGroup(group, isStillHere)
}
