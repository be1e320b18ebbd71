import { unsetInteger } from '../core/json/unsetInteger'
import type { Group } from './Group'

/** One user's place in one group. */
export class UsersGroup {
  id = unsetInteger
  userId = ''
  /** The row id of `group`, which is all that is stored of it. */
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

  /** Takes a group that is stored already. */
  set group(group: Group | undefined) {
    if (group?.id === unsetInteger) throw new Error(`Store the group ${group.groupAgoraId} before linking it`)
    this.#group = group
    this.groupRowId = group?.id
  }
}
