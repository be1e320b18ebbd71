import { ask, type EndpointResponse } from '../../core/api/ask'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { navigator } from '../../core/navigator/Navigator'
import { getGroupInfo } from '../../model/group/groupCalls'
import { recordShare } from '../../model/product/productCalls'
import { openJoinedGroup } from '../../routes/openJoinedGroup'
import { linkPath } from './linkPath'

/**
 * Links to something that the assistant has made. The back end says in which group it can be seen. Whoever may not see
 * it stays where they are.
 */
export async function followTemplateShareLink(link: string, { whenLost = () => {} } = {}): Promise<void> {
  const query = new URL(link).searchParams
  const conversationId = /\/filter\/([^/]*)/.exec(linkPath(link))?.[1]?.trim() ?? ''
  const sharerId = query.get('userid') ?? ''
  const isAwaited = navigator.createStillHereCheck()
  const dataOf = <Data>({ status, data }: EndpointResponse<{ data?: Data }>): Data | undefined => {
    if (!status) whenLost()
    return data?.data
  }
  const groupWith = async (conversation_id: string, sharer_user_id: string) => {
    if (!conversation_id || !sharer_user_id) return undefined
    return dataOf(await ask(recordShare, { conversation_id, sharer_user_id, mode: '99' }))?.group_id
  }
  const find = async () => {
    const groupId = query.get('group_id') || (await groupWith(conversationId, sharerId))
    return groupId ? dataOf(await ask(getGroupInfo, { group_id: groupId })) : undefined
  }
  const group = await LoadingUtil.showWhile(find())
  if (group) await openJoinedGroup(group, isAwaited)
}
