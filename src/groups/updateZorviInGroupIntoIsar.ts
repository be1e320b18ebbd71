import { currentUserId } from '../core/currentUserId'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { ZorviInGroup } from '../database/ZorviInGroup'
import { ZorviInGroupHelper } from '../database/ZorviInGroupHelper'
import type { ImGroupId } from '../model/group/ids'

/** Notes the name and the picture that a member has given the assistant in a group. */
export async function updateZorviInGroupIntoIsar(
  zorviAvatar: string,
  zorviName: string,
  imGroupId: ImGroupId,
): Promise<void> {
  const userId = currentUserId()
  if (userId === '') return
  try {
    const stored = await ZorviInGroupHelper.getByGroupAndZorviId(imGroupId)
    await ZorviInGroupHelper.upsert(
      new ZorviInGroup({ ...stored, userId, groupId: imGroupId, zorviId: '0', zorviName, zorviAvatar }),
    )
  } catch (error) {
    inAppLogUtil.logError(`The group is not stored: ${error}`)
  }
}
