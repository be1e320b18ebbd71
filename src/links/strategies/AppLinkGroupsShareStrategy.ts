import { followInvitation } from '../../groups/followInvitation'
import { ScanResultUtil } from '../../model/link/ScanResultUtil'
import { followUserCard } from '../groups/followUserCard'

/** Links that share a group, a fan group, a game or a person. */
export async function followGroupsShare(link: string, { whenLost }: { whenLost: () => void }): Promise<void> {
  const { type, shareCode, userName, groupId } = ScanResultUtil.getScanResult(link)
  if (type === 'userInfoShare') await followUserCard(shareCode, userName, groupId)
  else if (type !== 'unknown') await followInvitation({ kind: type, code: shareCode }, whenLost)
}
