import { currentUserId } from '../core/currentUserId'
import { UserRelationshipHelper } from '../database/UserRelationshipHelper'

/** What the signed-in user has noted about other people. */
export const UserInfoUtil = {
  /** True for a contact, also for one without a remark name. */
  async checkNoteNameExist(userId: string): Promise<boolean> {
    return userId !== '' && (await UserRelationshipHelper.getNotes(currentUserId(), userId)) !== undefined
  },

  /** The name to show: the user's own for them, else their name in the group, else that of their account. */
  async getUserName(userId: string, username: string, usernick: string): Promise<string> {
    const known = userId ? await UserRelationshipHelper.getNotes(currentUserId(), userId) : undefined
    return known?.notesName || usernick || username
  },
}
