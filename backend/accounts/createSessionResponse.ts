/*
 * Signs the account in and wraps the token in the reply that the sign-in routes send back.
 */
import type { Account, Accounts } from './Accounts'

export function createSessionResponse(accounts: Accounts, account: Account, isNew = false) {
  return {
    access_token: accounts.signIn(account),
    token_type: 'bearer',
    new_account: isNew,
    sign_type: isNew ? 'sign_up' : 'sign_in',
    default_page: 'chat',
    user_id: account.id,
  }
}
