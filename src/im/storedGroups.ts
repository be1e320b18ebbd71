import { currentUserId } from '../core/currentUserId'
import { inAppLogUtil } from '../core/inAppLogUtil'
import { locator } from '../core/ServiceLocator'
import { StorageService } from '../core/StorageService'
import type { GroupId, ImGroupId } from '../model/group/ids'

const storage = () => locator.find(StorageService).storage

/** What the phone remembers of the user's groups and conversations from one run of the app to the next. */
export const storedGroups = {
  /** Adds the conversation to those that the user has deleted. */
  setDeleteConversation(imGroupId: ImGroupId): void {
    const ids = storedGroups.getDeleteConversation()
    const longer = ids === '' ? imGroupId : `${ids},${imGroupId}`
    inAppLogUtil.logInfo(`Deleted conversations: ${longer}`)
    storage().set('deleteConversation', longer)
  },

  /** Ids joined by commas; readers ask whether it contains theirs. */
  getDeleteConversation: (): string => storage().getString('deleteConversation') ?? '',

  removeDeleteConversationId(imGroupId: ImGroupId): void {
    const ids = storedGroups.getDeleteConversation()
    if (!ids.includes(imGroupId)) return
    const shorter = ids.replaceAll(imGroupId, '')
    storage().set('deleteConversation', shorter)
    inAppLogUtil.logInfo(`Deleted conversations: ${shorter}`)
  },

  removeDeleteConversation: (): void => storage().remove('deleteConversation'),

  /** The groups of this messaging user have been loaded once. */
  setHasSync: (imUserId: string): void => storage().set(imUserId, true),

  getHasSync: (imUserId: string): boolean => storage().getBoolean(imUserId) ?? false,

  /**
   * The groups at the top of the list, which the next start shows before all others. Kept here, and not only in the
   * database with the last time's list: they are wanted before that is open, and also when it can't be opened.
   */
  setTopGroupIds: (imUserId: string, imGroupIds: readonly ImGroupId[]): void =>
    storage().set(`first-groups-${imUserId}`, imGroupIds.join(',')),

  getTopGroupIds: (imUserId: string): ImGroupId[] =>
    (storage().getString(`first-groups-${imUserId}`) ?? '').split(',').filter(Boolean),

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
