import { ask } from '../../core/api/ask'
import { LoadingUtil } from '../../core/feedback/LoadingUtil'
import { navigator } from '../../core/navigator/Navigator'
import { getGroupInfo } from '../../model/group/groupCalls'
import { recordShare } from '../../model/product/productCalls'
import { openJoinedGroup } from '../../routes/openJoinedGroup'
import { pathOf } from './pathOf'

/**
 * Links to something that the assistant has made. The back end says in which group it can be seen. Whoever may not see
 * it stays where they are.
 */
export async function followTemplateShare(link: string): Promise<void> {
  const query = new URL(link).searchParams
  const conversationId = /\/filter\/([^/]*)/.exec(pathOf(link))?.[1]?.trim() ?? ''
  const sharerId = query.get('userid') ?? ''
  const isAwaited = navigator.awaitHere()
  const find = async () => {
    const groupId = query.get('group_id') || (await groupWith(conversationId, sharerId))
    return groupId ? (await ask(getGroupInfo, { group_id: groupId })).answer?.data : undefined
  }
  const group = await LoadingUtil.during(find())
  if (group) await openJoinedGroup(group, isAwaited)
}

async function groupWith(conversation_id: string, sharer_user_id: string): Promise<string | undefined> {
  if (!conversation_id || !sharer_user_id) return undefined
  const { answer } = await ask(recordShare, { conversation_id, sharer_user_id, mode: '99' })
  return answer?.data?.group_id
}
