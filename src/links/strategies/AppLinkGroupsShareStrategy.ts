import { openInvitation } from '../../groups/openInvitation'
import { ScanResultUtil } from '../../model/link/ScanResultUtil'
import { followUserCardLink } from '../groups/followUserCardLink'

/** Links that share a group, a fan group, a game or a user. */
export async function followGroupsShareLink(
  link: string,
  { onNetworkError }: { onNetworkError: () => void },
): Promise<void> {
  const { type, shareCode, userName, groupId } = ScanResultUtil.getScanResult(link)
  if (type === 'userInfoShare') await followUserCardLink(shareCode, userName, groupId)
  else if (type !== 'unknown') await openInvitation({ kind: type, code: shareCode }, onNetworkError)
}
