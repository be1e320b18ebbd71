import { unset } from '../core/json/unset'

/** A person whom the owner has among the contacts, and the name that the owner gives them. */
export class UserRelationship {
  id = unset
  ownerUserId = ''
  targetUserId = ''
  targetUserAgoraId?: string
  /** Empty for a contact without a remark name. */
  notesName?: string
  targetAvatar?: string
  targetName?: string
  /** 1 is a contact. */
  relationship_type = unset

  constructor(values: Partial<UserRelationship> = {}) {
    Object.assign(this, values)
  }
}
