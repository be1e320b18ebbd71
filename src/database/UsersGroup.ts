import { missingInteger } from '../core/json/missingInteger'
import type { Group } from './Group'

/** A user's membership in a group. */
export class UsersGroup {
  id = missingInteger
  userId = ''
  /** Row id of `group`, the only part of the group that is stored here. */
  groupRowId?: number
  someoneAtMe = false
  firstAtMeMessageId?: string
  lastReadMessageId?: string
  unreadCount = 0
  isPin = false
  #group?: Group

  constructor(values: Partial<UsersGroup> = {}) {
    Object.assign(this, values)
  }

  get group(): Group | undefined {
    return this.#group
  }

  /** The group must already be stored. */
  set group(group: Group | undefined) {
    if (group?.id === missingInteger)
      throw new Error(`Store the group ${group.groupAgoraId} before linking it`)
    this.#group = group
    this.groupRowId = group?.id
  }
}
