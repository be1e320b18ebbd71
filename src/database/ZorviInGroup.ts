import { unsetInteger } from '../core/json/unsetInteger'

/** The name and the picture that the assistant was given in one group. */
export class ZorviInGroup {
  id = unsetInteger
  /** Who changed them last. */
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
