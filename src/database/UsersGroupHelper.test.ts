/*
 * Checks that accounts can share a group row while each has its own membership. `addMembership`
 * stores the group first and the membership second, and reads then attach the group to the
 * membership again. The tests share one database, which the last one closes, so nothing that needs
 * it can run after that.
 */
import { beforeAll, expect, test } from 'vitest'
import type { DBManager } from './DBManager'
import { Group } from './Group'
import { GroupHelper } from './GroupHelper'
import { openTestDatabase } from './testing/testDatabase'
import { UsersGroup } from './UsersGroup'
import { UsersGroupHelper } from './UsersGroupHelper'

let manager: DBManager
beforeAll(async () => {
  manager = await openTestDatabase()
})

async function addMembership(userId: string, groupAgoraId: string, unreadCount = 0) {
  const group = new Group({ groupAgoraId, groupName: `Group ${groupAgoraId}` })
  // Has to come first: it gives `group` its row id, without which the `UsersGroup` constructor
  // throws.
  await GroupHelper.upsertGroupWidthIndex(group)
  await UsersGroupHelper.upsertUsersGroup(new UsersGroup({ userId, group, unreadCount }))
}

test('stores a shared group once, with one membership per user, even if writes overlap', async () => {
  // Ana's two writes for g1 end up in one row with the later unread count, 2, because the unique
  // index on user and group makes the newer row replace the older.
  await Promise.all([
    addMembership('ana', 'g1', 1),
    addMembership('ben', 'g1'),
    addMembership('ana', 'g2'),
    addMembership('ana', 'g1', 2),
  ])

  expect(await manager.collection(Group).count()).toBe(2)
  const anas = await UsersGroupHelper.getAllGroupsForUser('ana')
  expect(anas.map(({ group, unreadCount }) => [group?.groupName, unreadCount]).sort()).toEqual([
    ['Group g1', 2],
    ['Group g2', 0],
  ])
  expect(await UsersGroupHelper.getByUserIdAndGroupAgoraId('ben', 'g2')).toBeUndefined()
  expect(await UsersGroupHelper.getByUserIdAndGroupAgoraId('ana', 'G1')).toBeUndefined()
})

test('an updated membership keeps its group and its id', async () => {
  await addMembership('chloe', 'g1')
  const membership = (await UsersGroupHelper.getByUserIdAndGroupAgoraId('chloe', 'g1'))!
  membership.isPin = true
  await UsersGroupHelper.upsertUsersGroup(membership)

  const stored = await UsersGroupHelper.getByUserIdAndGroupAgoraId('chloe', 'g1')
  expect(stored).toMatchObject({ id: membership.id, isPin: true, group: { groupAgoraId: 'g1' } })
  expect(() => new UsersGroup({ userId: 'chloe', group: new Group() })).toThrow('Store the group')
})

test("deletes a user's membership, but not the group", async () => {
  await addMembership('dan', 'g3')
  expect(await UsersGroupHelper.deleteByUserIdAndGroupAgoraId('dan', 'g3')).toBe(true)
  // The group is still found, but no membership row is left to delete.
  expect(await UsersGroupHelper.deleteByUserIdAndGroupAgoraId('dan', 'g3')).toBe(false)
  expect(await manager.collection(Group).get({ groupAgoraId: 'g3' })).toBeDefined()

  // Ana still has her g1 membership, so the false below comes from the check for an open database.
  manager.onClose()
  expect(await UsersGroupHelper.deleteByUserIdAndGroupAgoraId('ana', 'g1')).toBe(false)
})
