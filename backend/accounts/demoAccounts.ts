import type { Backend } from '../Backend'

export const demoPassword = 'zorvi-demo-1'

/** The ids are fixed, because the demo groups refer to them. */
export const demoAccounts = [
  {
    id: '1000000001',
    email: 'ana@zorvi.test',
    username: 'Ana',
    avatarUrl: '/files/ready/ana.svg',
    phone: '+1 202 555 0101',
  },
  {
    id: '1000000002',
    email: 'ben@zorvi.test',
    username: 'Ben',
    avatarUrl: '/files/ready/ben.svg',
    phone: '+1 202 555 0102',
  },
  {
    id: '1000000003',
    email: 'chloe@zorvi.test',
    username: 'Chloe',
    avatarUrl: '/files/ready/chloe.svg',
    phone: '+1 202 555 0103',
  },
]

/** Creates each account only once: one that was deleted stays deleted after a restart. */
export function createDemoAccounts({ accounts, store }: Backend): void {
  const createdAccounts = store.collection<true>('readyAccounts')
  for (const demoAccount of demoAccounts) {
    if (!createdAccounts.get(demoAccount.id) && !accounts.byId(demoAccount.id))
      accounts.create(demoAccount.email, demoPassword, demoAccount)
    createdAccounts.put(demoAccount.id, true)
  }
}
