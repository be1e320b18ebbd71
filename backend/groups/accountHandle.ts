import type { Account, Accounts } from '../accounts/Accounts'

/** Digits from Unicode's private use area. Users can't type them, so no search for a name or number matches. */
const hiddenDigits = [...'\ue000\ue001\ue002\ue003\ue004\ue005\ue006\ue007\ue008\ue009']

/** Identifies an account to other users, who must not learn its email address or phone number. */
export const accountHandle = ({ id }: Account): string =>
  [...id].map((digit) => hiddenDigits[Number(digit)]).join('')

/** Finds an account by its handle, email address or phone number. */
export function findAccountByHandle(accounts: Accounts, credential: string): Account | undefined {
  const id = [...credential].map((char) => hiddenDigits.indexOf(char)).join('')
  return accounts.byId(id) ?? accounts.byEmail(credential) ?? accounts.byPhone(credential)
}
