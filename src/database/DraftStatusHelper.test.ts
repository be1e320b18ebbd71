/*
 * Exercises the draft store without a database and then with one. The order matters, because the
 * second test opens a database.
 */
import { expect, test } from 'vitest'
import { signInTestUser } from '../core/testing/signInTestUser'
import { DraftStatusHelper } from './DraftStatusHelper'
import { DraftStatusModel } from './DraftStatusModel'
import { openTestDatabase } from './testing/testDatabase'

const draft = (draftId: string, userId: string, status: number) =>
  new DraftStatusModel({ draftId, userId, status, updatedAt: new Date(2030, 0, 1) })

test('without a database, reads find no drafts and writes do nothing', async () => {
  signInTestUser('ana')
  await DraftStatusHelper.upsert(draft('d1', 'ana', 1))
  await DraftStatusHelper.deleteByDraftId('d1')
  expect(await DraftStatusHelper.getByDraftId('d1')).toBeUndefined()
  expect(await DraftStatusHelper.getAll()).toEqual([])
  expect(DraftStatusHelper.getGeneratingCountSync()).toBe(0)
})

test('counts the drafts that the signed-in user is generating, up to date after each write', async () => {
  await openTestDatabase()
  const first = draft('d1', 'ana', 1)
  // Only d1 and d2 count: d3 has failed and d4 belongs to another user.
  for (const each of [first, draft('d2', 'ana', 1), draft('d3', 'ana', 3), draft('d4', 'ben', 1)])
    await DraftStatusHelper.upsert(each)
  expect(DraftStatusHelper.getGeneratingCountSync()).toBe(2)

  // A new object without a row id. It takes over the id of the stored d1, which the lookup below
  // compares with `first.id`.
  await DraftStatusHelper.upsert(draft('d1', 'ana', 2))
  expect(DraftStatusHelper.getGeneratingCountSync()).toBe(1)
  expect(await DraftStatusHelper.getByDraftId('d1')).toMatchObject({ id: first.id, isCompleted: true })
  // Ids are matched with their case, so 'D2' deletes nothing and only the next call removes the
  // draft.
  await DraftStatusHelper.deleteByDraftId('D2')
  await DraftStatusHelper.deleteByDraftId('d2')
  expect(DraftStatusHelper.getGeneratingCountSync()).toBe(0)
  expect((await DraftStatusHelper.getAll()).map(({ draftId }) => draftId)).toEqual(['d1', 'd3'])

  // With nobody signed in, both reads return early, although drafts are still stored.
  signInTestUser('')
  expect(await DraftStatusHelper.getAll()).toEqual([])
  expect(DraftStatusHelper.getGeneratingCountSync()).toBe(0)
})
