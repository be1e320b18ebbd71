import { missingInteger } from '../core/json/missingInteger'

/** One of the owner's contacts, with the name that the owner gave them. */
export class UserRelationship {
  id = missingInteger
  ownerUserId = ''
  targetUserId = ''
  targetUserAgoraId?: string
  /** Empty if the owner hasn't given them a name. */
  notesName?: string
  targetAvatar?: string
  targetName?: string
  /** 1 is a contact. */
  relationship_type = missingInteger

  constructor(values: Partial<UserRelationship> = {}) {
    Object.assign(this, values)
  }
}
