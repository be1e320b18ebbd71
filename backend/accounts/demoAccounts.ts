import type { Backend } from '../Backend'

export const demoPassword = 'zorvi-demo-1'

/** People to try the app with, one in each browser. Their ids are fixed, so that ready groups can name them. */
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

/** Once: who has deleted such an account does not find it again after a restart. */
export function createDemoAccounts({ accounts, store }: Backend): void {
  const added = store.collection<true>('readyAccounts')
  for (const ready of demoAccounts) {
    if (!added.get(ready.id) && !accounts.byId(ready.id)) accounts.create(ready.email, demoPassword, ready)
    added.put(ready.id, true)
  }
}
