import type { Account, Accounts } from '../accounts/Accounts'

/** Figures that nobody can type: no search hits them, neither for a name nor for a number. */
const hiddenDigits = [...'\ue000\ue001\ue002\ue003\ue004\ue005\ue006\ue007\ue008\ue009']

/** Stands for an account with those who are not to learn its address, and invites it as well as that. */
export const hiddenCredential = ({ id }: Account): string =>
  [...id].map((figure) => hiddenDigits[Number(figure)]).join('')

export function findAccount(accounts: Accounts, credential: string): Account | undefined {
  const id = [...credential].map((sign) => hiddenDigits.indexOf(sign)).join('')
  return accounts.byId(id) ?? accounts.byEmail(credential) ?? accounts.byPhone(credential)
}
