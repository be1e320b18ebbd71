/*
 * Stores and finds the assistant's custom name and avatar for a group.
 */
import { locator } from '../core/ServiceLocator'
import { assistantId } from '../model/message/GroupChatMentionUserModel'
import { DBManager } from './DBManager'
import { ZorviInGroup } from './ZorviInGroup'

export const ZorviInGroupHelper = {
  async upsert(zorvi: ZorviInGroup): Promise<void> {
    await locator.find(DBManager).addOrUpdate(zorvi)
  },

  // The index narrows the rows down to the group, and the filter then compares the assistant's id.
  // Undefined if no row matches.
  async getByGroupAndZorviId(groupId: string): Promise<ZorviInGroup | undefined> {
    return locator
      .find(DBManager)
      .collection(ZorviInGroup)
      .where({ groupId })
      .filter((zorvi) => zorvi.zorviId === assistantId)
      .first()
  },
}
