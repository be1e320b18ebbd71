import { missingInteger } from '../core/json/missingInteger'

/** The assistant's custom name and avatar in one group. */
export class ZorviInGroup {
  id = missingInteger
  /** The user who changed them last. */
  userId?: string
  /** The assistant's member id, always "0". */
  zorviId?: string
  /** The group's id in the messaging service. */
  groupId?: string
  zorviName?: string
  zorviAvatar?: string

  constructor(values: Partial<ZorviInGroup> = {}) {
    Object.assign(this, values)
  }
}
