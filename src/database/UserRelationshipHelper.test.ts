/*
 * Checks that names given to contacts are merged into stored rows, and that a listener fires just
 * once. Both tests share the database opened by `beforeAll`. The first compares the full list of
 * ana's contacts, so it has to run before the second, which adds more of them.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { openTestDatabase } from './testing/testDatabase'
import { UserRelationship } from './UserRelationship'
import { UserRelationshipHelper } from './UserRelationshipHelper'

beforeAll(openTestDatabase)

const contact = (targetUserId: string, notesName: string) =>
  new UserRelationship({ ownerUserId: 'ana', targetUserId, notesName, relationship_type: 1 })

test('upsertNotesAll() updates the contacts in the list and keeps all others', async () => {
  // Both names for ben are written at the same time, and the second call wins. Dan's name for ben
  // goes into a row of its own, because rows are unique per owner and target.
  await Promise.all([
    UserRelationshipHelper.upsertNotes('Benny', 'ana', 'ben'),
    UserRelationshipHelper.upsertNotes('Ben', 'ana', 'ben'),
    UserRelationshipHelper.upsertNotes('', 'ana', 'chloe'),
    UserRelationshipHelper.upsertNotes('Boss', 'dan', 'ben'),
  ])
  const before = await UserRelationshipHelper.getNotes('ana', 'ben')
  expect(before).toMatchObject({ notesName: 'Ben', relationship_type: 1 })

  // Ben's row is found and keeps its id. Eve has no row yet, so both of hers are passed on as new
  // ones, and the unique index makes 'Evie' replace 'Eve'.
  await UserRelationshipHelper.upsertNotesAll([
    contact('ben', 'Benjamin'),
    contact('eve', 'Eve'),
    contact('eve', 'Evie'),
  ])
  await UserRelationshipHelper.upsertNotesAll([])

  expect(await UserRelationshipHelper.getNotes('ana', 'ben')).toEqual({ ...before, notesName: 'Benjamin' })
  const names = (await UserRelationshipHelper.getAllNotess('ana')).map((row) => [
    row.targetUserId,
    row.notesName,
  ])
  expect(names.sort()).toEqual([
    ['ben', 'Benjamin'],
    ['chloe', ''],
    ['eve', 'Evie'],
  ])
})

test('calls back once if the user is or becomes a contact, unless the listener was removed', async () => {
  const known = vi.fn()
  const later = vi.fn()
  const removed = vi.fn()
  const last = vi.fn()
  await UserRelationshipHelper.upsertNotes('Known', 'ana', 'known')
  await UserRelationshipHelper.listenerUserNameChange(known, 'ana', 'known')
  await UserRelationshipHelper.listenerUserNameChange(later, 'ana', 'later')
  const unsubscribe = await UserRelationshipHelper.listenerUserNameChange(removed, 'ana', 'later')
  unsubscribe()
  // Waiting for this listener gives the earlier ones time to react to 'Changed', so the checks at
  // the end would notice a second call.
  await UserRelationshipHelper.listenerUserNameChange(last, 'ana', 'last')
  await vi.waitFor(() => expect(known).toHaveBeenCalled())
  expect(later).not.toHaveBeenCalled()

  await UserRelationshipHelper.upsertNotes('Later', 'ana', 'later')
  await vi.waitFor(() => expect(later).toHaveBeenCalled())
  await UserRelationshipHelper.upsertNotes('Changed', 'ana', 'later')
  await UserRelationshipHelper.upsertNotes('Last', 'ana', 'last')
  await vi.waitFor(() => expect(last).toHaveBeenCalled())

  expect(known.mock.calls).toEqual([[expect.objectContaining({ notesName: 'Known' })]])
  expect(later.mock.calls).toEqual([[expect.objectContaining({ notesName: 'Later' })]])
  expect(removed).not.toHaveBeenCalled()
})
