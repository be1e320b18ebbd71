import { missingInteger } from '../core/json/missingInteger'

/** A user's profile. Nothing writes these rows yet. */
export class User {
  id = missingInteger
  userId = ''
  name?: string
  email?: string
  mobile?: string
  avatar?: string

  constructor(values: Partial<User> = {}) {
    Object.assign(this, values)
  }
}
