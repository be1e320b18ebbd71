import { unsetInteger } from '../core/json/unsetInteger'

/** A user's profile. Nothing writes these rows yet. */
export class User {
  id = unsetInteger
  userId = ''
  name?: string
  email?: string
  mobile?: string
  avatar?: string

  constructor(values: Partial<User> = {}) {
    Object.assign(this, values)
  }
}
