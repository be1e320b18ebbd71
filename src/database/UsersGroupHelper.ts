import { missingInteger } from '../core/json/missingInteger'
import { locator } from '../core/ServiceLocator'
import { DBManager } from './DBManager'
import { Group } from './Group'
import { UsersGroup } from './UsersGroup'

export const UsersGroupHelper = {
  /** Stores a membership. A new row replaces the user's existing membership in that group. */
  async upsertUsersGroup(membership: UsersGroup): Promise<void> {
    await locator.find(DBManager).addOrUpdate(membership)
  },

  async getByUserIdAndGroupAgoraId(userId: string, groupAgoraId: string): Promise<UsersGroup | undefined> {
    const group = await locator.find(DBManager).collection(Group).get({ groupAgoraId })
    return group && UsersGroupHelper.getByUserIdAndGroup(userId, group)
  },

  async getByUserIdAndGroup(userId: string, group: Group): Promise<UsersGroup | undefined> {
    const memberships = locator.find(DBManager).collection(UsersGroup)
    const membership = await memberships.get({ userId, groupRowId: group.id })
    if (membership) membership.group = group
    return membership
  },

  /** Deletes a membership, but not the group, because other accounts may use it. Returns false if there was none. */
  async deleteByUserIdAndGroupAgoraId(userId: string, groupAgoraId: string): Promise<boolean> {
    const manager = locator.find(DBManager)
    if (!manager.isar.isOpen()) return false
    const group = await manager.collection(Group).get({ groupAgoraId })
    if (!group) return false
    return manager.transaction(
      UsersGroup,
      async (memberships) => (await memberships.where({ userId, groupRowId: group.id }).delete()) > 0,
    )
  },

  /** The user's memberships with their groups, in no particular order. */
  async getAllGroupsForUser(userId: string): Promise<UsersGroup[]> {
    const manager = locator.find(DBManager)
    const memberships = await manager.collection(UsersGroup).where({ userId }).toArray()
    const groups = await manager
      .collection(Group)
      .bulkGet(memberships.map(({ groupRowId }) => groupRowId ?? missingInteger))
    for (const [index, membership] of memberships.entries()) membership.group = groups[index]
    return memberships
  },
}
