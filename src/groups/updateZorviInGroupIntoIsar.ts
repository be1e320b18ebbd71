/*
 * Merges a new name and avatar into the group's stored record, or creates one. Without a signed-in
 * user it does nothing, and database errors are logged instead of reaching the caller.
 */
import { currentUserId } from '../core/currentUserId'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { ZorviInGroup } from '../database/ZorviInGroup'
import { ZorviInGroupHelper } from '../database/ZorviInGroupHelper'
import type { ImGroupId } from '../model/group/ids'

/** Saves the assistant's name and avatar in a group to the local database. */
export async function updateZorviInGroupIntoIsar(
  zorviAvatar: string,
  zorviName: string,
  imGroupId: ImGroupId,
): Promise<void> {
  const userId = currentUserId()
  if (userId === '') return
  try {
    // Read first and spread first below, so that other stored fields survive while the new values
    // override the old.
    const stored = await ZorviInGroupHelper.getByGroupAndZorviId(imGroupId)
    await ZorviInGroupHelper.upsert(
      new ZorviInGroup({ ...stored, userId, groupId: imGroupId, zorviId: '0', zorviName, zorviAvatar }),
    )
  } catch (error) {
    inAppLogUtil.logError(`The assistant's name and avatar can't be saved: ${error}`)
  }
}
