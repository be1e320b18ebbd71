import { followInvitation } from '../../groups/followInvitation'
import { followUserCard } from '../groups/followUserCard'
import { ScanResultUtil } from '../ScanResultUtil'

/** Links that share a group, a fan group, a game or a person. */
export async function followGroupsShare(link: string): Promise<void> {
  const { type, shareCode, userName, groupId } = ScanResultUtil.getScanResult(link)
  if (type === 'userInfoShare') await followUserCard(shareCode, userName, groupId)
  else if (type !== 'unknown') await followInvitation({ kind: type, code: shareCode })
}
