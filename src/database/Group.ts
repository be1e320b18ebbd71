import { missingInteger } from '../core/json/missingInteger'

/** A group chat as stored on this phone, shared by all accounts that sign in here. */
export class Group {
  id = missingInteger
  /** The back end's group id. Nothing sets it yet. */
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
  /** The latest message as JSON, in the messaging client's format. */
  lastMessageContent?: string
  /** JSON that the back end stores with the group in the messaging service. */
  extension?: string

  constructor(values: Partial<Group> = {}) {
    Object.assign(this, values)
  }
}
