import fastify from 'fastify'
import { expect, test } from 'vitest'
import { addReadyAccounts } from '../accounts/readyAccounts'
import { Backend } from '../Backend'
import { Store } from '../Store'
import { assistantRoutes } from './assistantRoutes'

const ana = '1000000001'

test.each([
  [
    'somebody says stop',
    ({ groupMessages, groups }: Backend, id: string) =>
      groupMessages.post(groups.byId(id)!, {
        sender_user: groupMessages.person(groups.byId(id)!, ana),
        message_type: 6,
        content: 'stop',
      }),
  ],
  ['the last person leaves', ({ groups }: Backend, id: string) => groups.removeMember(id, ana)],
])('an order that is still thought about when %s is neither made nor paid', async (_, callOff) => {
  const store = new Store()
  const backend = new Backend(fastify(), store, { isHurried: true })
  addReadyAccounts(backend)
  assistantRoutes(backend)
  const group = backend.groups.create(ana, 'Friends')
  const purse = backend.credits.open(ana)

  const asker = backend.groupMessages.person(group, ana)
  backend.fulfilWish(group, asker, { kind: 'slides', topic: 'tea' }, 'en', '')
  callOff(backend, group.id)
  await new Promise((resolve) => setTimeout(resolve, 50))

  expect(store.collection('assistant.products').all()).toEqual([])
  expect(backend.credits.open(ana)).toEqual(purse)
})
