import { JsonFields } from '../json/JsonFields'

/** What the back end answers to a sign-in. Signed in means that `access_token` is there and not empty. */
export interface LoginModel {
  access_token?: string
  token_type?: string
  /** This sign-in created the account. */
  new_account?: boolean
  sign_type?: string
  /** The landing tab that the back end proposes: "fun_filter_new", "chat" or "work". */
  default_page?: string
  user_id?: string
}

export const LoginModel = {
  fromJson(json: unknown): LoginModel {
    const fields = new JsonFields(json)
    return {
      access_token: fields.anyAsText('access_token'),
      token_type: fields.anyAsText('token_type'),
      new_account: fields.flag('new_account'),
      sign_type: fields.anyAsText('sign_type'),
      default_page: fields.anyAsText('default_page'),
      user_id: fields.anyAsText('user_id'),
    }
  },
}
