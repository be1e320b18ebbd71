import { openInvitation } from '../../groups/openInvitation'
import { ScanResultUtil } from '../../model/link/ScanResultUtil'
import { followProfileLink } from '../groups/followProfileLink'

/** Links that share a group, a fan group, a game or a user. */
export async function followInvitationLink(
  link: string,
  { onNetworkError }: { onNetworkError: () => void },
): Promise<void> {
  const { type, shareCode, userName, groupId } = ScanResultUtil.getScanResult(link)
  if (type === 'userInfoShare') await followProfileLink(shareCode, userName, groupId)
  else if (type !== 'unknown') await openInvitation({ kind: type, code: shareCode }, onNetworkError)
}
