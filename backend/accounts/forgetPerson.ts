/*
 * Removes a person and the data tied to them from every part of the backend that this function
 * reaches. Groups and messaging come first, then the store's collections, then files and the
 * account, and the store is rewritten at the end. It runs synchronously, and an exception midway
 * leaves the earlier deletions in place.
 */
import type { Backend } from '../Backend'
import { isMember } from '../groups/Groups'
import { Membership } from '../groups/Membership'
import { Votes } from '../groups/Votes'
import { imUserId } from '../messaging/credentials'
import { Referrals } from '../referrals/Referrals'
import type { Account } from './Accounts'

/** Kept under the person's id. */
const ownRecords = [
  'assistant.addresses',
  'calls.users',
  'credits',
  'gameProfiles',
  'games.asked',
  'memberships',
  'places',
  'purchases',
  'push.phones',
]
/** Each names its person. */
const recordsOfPeople = ['assistant.questions', 'assistant.tasks', 'feedback'] as const

/** The account goes, and with it all that the person has said, sent, had made and owned, on the disk as well. */
export function forgetPerson(backend: Backend, account: Account): void {
  const { id, email } = account
  const { accounts, credits, files, groupMessages, groups, messaging, relationships, store } = backend
  const membership = new Membership(backend)
  // Handles the groups one at a time through Membership, skipping those the person isn't in.
  for (const group of groups.all()) if (isMember(group, id)) membership.leave(group, id)
  groups.forgetPerson(id)
  // Messaging uses its own form of the id.
  messaging.removeUser(imUserId(id))
  groupMessages.forgetPerson(id)

  for (const name of ownRecords) store.collection(name).delete(id)
  for (const name of recordsOfPeople) {
    const records = store.collection<{ userId: string }>(name)
    // The keys say nothing about the person here, so each record's userId has to be compared.
    for (const [key, { userId }] of records.entries()) if (userId === id) records.delete(key)
  }
  const made = store.collection<{ user_id: string; object_id: string }>('groups.files')
  for (const [key, { user_id, object_id }] of made.entries()) {
    if (user_id !== id) continue
    made.delete(key)
    // The three collections share object ids with groups.files, and deleting from all of them
    // saves finding out which one holds the object.
    for (const name of ['products', 'works', 'shown']) store.collection(`assistant.${name}`).delete(object_id)
  }
  const posters = store.collection<{ players: string[] }>('games.posters')
  for (const [key, poster] of posters.entries()) {
    if (!poster.players.includes(id)) continue
    // Writes a copy without this person, so the poster stays for the remaining players.
    posters.put(key, { ...poster, players: poster.players.filter((player) => player !== id) })
  }
  new Votes(store).forgetPerson(id)
  new Referrals(store, accounts, credits).forgetPerson(id)
  relationships.forgetPerson(id)
  // The avatar URLs are collected only now, when the person has already left their groups.
  files.forgetPerson(
    id,
    groups.all().flatMap(({ avatarUrl = '', assistant }) => [avatarUrl, assistant.avatarUrl]),
  )
  // Codes are filed by address, which is why email is read at the start.
  store.collection('verificationCodes').delete(email)
  accounts.delete(account)
  store.rewrite()
}
