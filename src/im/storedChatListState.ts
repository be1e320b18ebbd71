import { currentUserId } from '../core/currentUserId'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import type { GroupId, ImGroupId } from '../model/group/ids'

const storage = () => locator.find(StorageService).storage

/** Persisted facts about the list of chats: which were deleted, which come first, which one is the assistant's. */
export const storedChatListState = {
  /** Adds the conversation to the deleted ones. */
  setDeleteConversation(imGroupId: ImGroupId): void {
    const ids = storedChatListState.getDeleteConversation()
    const newIds = ids === '' ? imGroupId : `${ids},${imGroupId}`
    inAppLogUtil.logInfo(`Deleted conversations: ${newIds}`)
    storage().set('deleteConversation', newIds)
  },

  /** Ids separated by commas. Some may be empty. */
  getDeleteConversation: (): string => storage().getString('deleteConversation') ?? '',

  /** Removes the id from the deleted conversations. Compares whole ids, because '12' is also part of '123'. */
  removeDeleteConversationId(imGroupId: ImGroupId): void {
    const ids = storedChatListState.getDeleteConversation().split(',')
    if (!ids.includes(imGroupId)) return
    const remaining = ids.map((id) => (id === imGroupId ? '' : id)).join(',')
    storage().set('deleteConversation', remaining)
    inAppLogUtil.logInfo(`Deleted conversations: ${remaining}`)
  },

  removeDeleteConversation: (): void => storage().remove('deleteConversation'),

  /** Remembers that all groups of this user of the messaging service have been fetched once. */
  setHasSync: (imUserId: string): void => storage().set(imUserId, true),

  getHasSync: (imUserId: string): boolean => storage().getBoolean(imUserId) ?? false,

  /**
   * The groups at the top of the list, which the next start shows first. Not in the database, because they're needed
   * before it's open, and even if it can't be opened.
   */
  setTopGroupIds: (imUserId: string, imGroupIds: readonly ImGroupId[]): void =>
    storage().set(`first-groups-${imUserId}`, imGroupIds.join(',')),

  getTopGroupIds: (imUserId: string): ImGroupId[] =>
    (storage().getString(`first-groups-${imUserId}`) ?? '').split(',').filter(Boolean),

  /** Deletes what `setHasSync` and `setTopGroupIds` have stored. */
  removeHasSync(imUserId: string): void {
    storage().remove(imUserId)
    storage().remove(`first-groups-${imUserId}`)
  },

  /** The signed-in user's own group with the assistant. */
  setUserZorviGroupId: (imGroupId: ImGroupId): void =>
    storage().set(`default-zorvi-${currentUserId()}`, imGroupId),

  getUserZorviGroupId(): ImGroupId {
    const imGroupId = storage().getString(`default-zorvi-${currentUserId()}`) ?? ''
    inAppLogUtil.logInfo(`The user's own group with the assistant: ${imGroupId}`)
    return imGroupId
  },

  setUserZorviSystemGroupId: (imGroupId: ImGroupId, groupId: GroupId): void =>
    storage().set(`default-zorvi-system-${imGroupId}`, groupId),
}
