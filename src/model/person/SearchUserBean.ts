import { makeObservable, observable } from 'mobx'
import { JsonFields } from '../../core/json/JsonFields'

/** Somebody who can be invited: from the phone book, or found by the back end. */
export class SearchUserBean {
  /** Missing for somebody who is only in the phone book. */
  user_id?: string
  user_name?: string
  /** The phone number or e-mail address to sign in with; `auth_type` says which. */
  registration_credential = ''
  /** The same as it may be shown. */
  show_registration_credential?: string
  auth_type = ''
  last_login?: string
  avatar_url?: string
  is_member = false
  /** There is no account yet. */
  un_create = false
  isRegister = false
  isSelected = false
  /** From the phone book. */
  isLocal?: boolean
  /** Under which letter the list has them. */
  firstLetter?: string
  appUserName?: string
  isInvited = true
  user_phone?: string
  is_friend?: boolean

  constructor(values: Partial<SearchUserBean>) {
    Object.assign(this, values)
    makeObservable(this, {
      is_member: observable,
      isRegister: observable,
      isSelected: observable,
      isInvited: observable,
    })
  }

  static fromJson(json: unknown): SearchUserBean {
    const fields = new JsonFields(json)
    const user_name = fields.text('user_name')
    return new SearchUserBean({
      user_id: fields.text('user_id'),
      user_name,
      registration_credential: fields.text('registration_credential'),
      show_registration_credential: fields.text('show_registration_credential'),
      auth_type: fields.text('auth_type'),
      last_login: fields.text('last_login'),
      avatar_url: fields.text('avatar_url'),
      is_member: fields.flag('is_member') ?? false,
      un_create: fields.flag('un_create') ?? false,
      isRegister: fields.flag('isRegister') ?? false,
      isSelected: fields.flag('isSelected') ?? false,
      isLocal: fields.flag('isLocal') ?? true,
      firstLetter: fields.text('firstLetter') ?? '',
      appUserName: fields.text('appUserName') || (user_name ?? ''),
      isInvited: fields.flag('isInvited') ?? fields.flag('cannot_be_invited') ?? true,
      user_phone: fields.text('user_phone'),
      is_friend: fields.flag('is_friend') ?? false,
    })
  }

  /** Flags of its own, the same for the rest. */
  copyWith(values: Partial<SearchUserBean>): SearchUserBean {
    return new SearchUserBean({ ...this, ...values })
  }
}
