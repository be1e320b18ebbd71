import { unsetInteger } from '../core/json/unsetInteger'

/** A group chat as this phone knows it, shared by all accounts that sign in here. */
export class Group {
  id = unsetInteger
  /** The back end's group id; nothing fills it yet. */
  groupId?: string
  /** The group's id in the messaging service. */
  groupAgoraId = ''
  groupName = ''
  ownerUserId?: string
  ownerUserAgoraId?: string
  groupAvatar?: string
  membersUserIds?: string[]
  membersUserAgoraIds?: string[]
  membersUserNames?: string[]
  membersUserAvatars?: string[]
  lastMessageId?: string
  /** The latest message as JSON text, in the messaging client's own form. */
  lastMessageContent?: string
  /** The JSON text that the back end keeps on the group in the messaging service. */
  extension?: string

  constructor(values: Partial<Group> = {}) {
    Object.assign(this, values)
  }
}
