/*
 * Erases one user across the whole backend in a single synchronous pass. It first takes the user
 * out of groups and messaging, then clears the store's collections, and finally removes the files,
 * the account itself and compacts the store. The order matters, because later steps read what
 * earlier ones have changed.
 */
import type { Backend } from '../Backend'
import { GroupMembership } from '../groups/GroupMembership'
import { isMember } from '../groups/Groups'
import { Reactions } from '../groups/Reactions'
import { imUserId } from '../messaging/imUserId'
import { Referrals } from '../referrals/Referrals'
import type { Account } from './Accounts'

/**
 * Entries here are stored under the user's id, so one delete per collection is enough.
 */
const collectionsKeyedByUser = [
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
/**
 * These have keys of their own and name the user in userId, so they need a scan.
 */
const collectionsWithUserId = ['assistant.questions', 'assistant.tasks', 'feedback'] as const

/** Deletes the account with all messages, files, generated content and purchases of the user, on disk as well. */
export function deleteAccountAndData(backend: Backend, account: Account): void {
  const { id, email } = account
  const { accounts, credits, files, groupMessages, groups, messaging, contacts, store } = backend
  const membership = new GroupMembership(backend)
  for (const group of groups.all()) if (isMember(group, id)) membership.removeMember(group, id)
  groups.forgetFormerMember(id)
  // Messaging knows users by a separate id derived from the account id.
  messaging.removeUser(imUserId(id))
  // Has to come before the loop over groups.files, which looks at whether a message is recalled.
  groupMessages.recallMessagesOfUser(id)

  for (const name of collectionsKeyedByUser) store.collection(name).delete(id)
  for (const name of collectionsWithUserId) {
    const records = store.collection<{ userId: string }>(name)
    for (const [key, { userId }] of records.entries()) if (userId === id) records.delete(key)
  }
  const groupFiles = store.collection<{ group_id: string; user_id: string; object_id: string }>(
    'groups.files',
  )
  for (const [key, { group_id, user_id, object_id }] of groupFiles.entries()) {
    // Disbanded groups' files stay, so that they can be deleted with their own user's account.
    if (groups.byId(group_id) && messaging.message(key)?.isRecalled) groupFiles.delete(key)
    // The check above can drop entries of other users too; from here on only this user's own
    // entries and their generated objects go.
    if (user_id !== id) continue
    groupFiles.delete(key)
    for (const name of ['products', 'works', 'shown']) store.collection(`assistant.${name}`).delete(object_id)
  }
  const posters = store.collection<{ players: string[] }>('games.posters')
  for (const [key, poster] of posters.entries()) {
    if (!poster.players.includes(id)) continue
    // Other players keep the poster: players a and b without a leaves just b.
    posters.put(key, { ...poster, players: poster.players.filter((player) => player !== id) })
  }
  new Reactions(store).removeReactionsOfUser(id)
  new Referrals(store, accounts, credits).anonymizeUser(id)
  contacts.removeUser(id)
  files.removeUser(
    id,
    groups.all().flatMap(({ avatarUrl = '', assistant }) => [avatarUrl, assistant.avatarUrl]),
  )
  // Keyed by email address, not by id.
  store.collection('verificationCodes').delete(email)
  // Comes after the referrals step, which still works with accounts.
  accounts.delete(account)
  store.compact()
}
