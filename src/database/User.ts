import { unset } from '../core/json/unset'

/** A user's profile. Nothing writes these rows yet. */
export class User {
  id = unset
  userId = ''
  name?: string
  email?: string
  mobile?: string
  avatar?: string

  constructor(values: Partial<User> = {}) {
    Object.assign(this, values)
  }
}
