import { openInvitedGroup } from '../../groups/openInvitedGroup'
import { ScanResultUtil } from '../../model/link/ScanResultUtil'
import { offerChatWithContact } from '../groups/offerChatWithContact'

/** Links that share a group, a fan group, a game or a user. */
export async function followGroupOrContactLink(
  link: string,
  { onNetworkError }: { onNetworkError: () => void },
): Promise<void> {
  const { type, shareCode, userName, groupId } = ScanResultUtil.getScanResult(link)
  if (type === 'userInfoShare') await offerChatWithContact(shareCode, userName, groupId)
  else if (type !== 'unknown') await openInvitedGroup({ kind: type, code: shareCode }, onNetworkError)
}
