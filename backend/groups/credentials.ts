import type { Account, Accounts } from '../accounts/Accounts'

/** Nobody writes it: a search for a name, a number or an address hits no such credential. */
const between = '·'

/** Stands for an account with those who are not to learn its address, and invites it as well as that. */
export const hiddenCredential = ({ id }: Account): string => [...id].join(between)

export function accountBy(accounts: Accounts, credential: string): Account | undefined {
  if (credential.includes(between)) return accounts.byId(credential.replaceAll(between, ''))
  return accounts.byEmail(credential) ?? accounts.byPhone(credential)
}
