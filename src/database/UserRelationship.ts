import { unsetInteger } from '../core/json/unsetInteger'

/** A person whom the owner has among the contacts, and the name that the owner gives them. */
export class UserRelationship {
  id = unsetInteger
  ownerUserId = ''
  targetUserId = ''
  targetUserAgoraId?: string
  /** Empty for a contact without a remark name. */
  notesName?: string
  targetAvatar?: string
  targetName?: string
  /** 1 is a contact. */
  relationship_type = unsetInteger

  constructor(values: Partial<UserRelationship> = {}) {
    Object.assign(this, values)
  }
}
