import { beforeAll, expect, test, vi } from 'vitest'
import { openTestDatabase } from './testing/testDatabase'
import { UserRelationship } from './UserRelationship'
import { UserRelationshipHelper } from './UserRelationshipHelper'

beforeAll(openTestDatabase)

const contact = (targetUserId: string, notesName: string) =>
  new UserRelationship({ ownerUserId: 'ana', targetUserId, notesName, relationship_type: 1 })

test('a list from the back end updates the contacts it names and leaves the others', async () => {
  await Promise.all([
    UserRelationshipHelper.upsertNotes('Benny', 'ana', 'ben'),
    UserRelationshipHelper.upsertNotes('Ben', 'ana', 'ben'),
    UserRelationshipHelper.upsertNotes('', 'ana', 'chloe'),
    UserRelationshipHelper.upsertNotes('Boss', 'dan', 'ben'),
  ])
  const before = await UserRelationshipHelper.getNotes('ana', 'ben')
  expect(before).toMatchObject({ notesName: 'Ben', relationship_type: 1 })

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

test('tells once when somebody is a contact, now or later, unless nobody listens any more', async () => {
  const known = vi.fn()
  const later = vi.fn()
  const gone = vi.fn()
  const last = vi.fn()
  await UserRelationshipHelper.upsertNotes('Known', 'ana', 'known')
  await UserRelationshipHelper.listenerUserNameChange(known, 'ana', 'known')
  await UserRelationshipHelper.listenerUserNameChange(later, 'ana', 'later')
  const stop = await UserRelationshipHelper.listenerUserNameChange(gone, 'ana', 'later')
  stop()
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
  expect(gone).not.toHaveBeenCalled()
})
