import fastify from 'fastify'
import { expect, test } from 'vitest'
import { Backend } from '../../Backend'
import { Store } from '../../Store'
import { ProgressStreams } from '../stream/ProgressStreams'
import { ProductAccess } from './ProductAccess'

test('a report is read where it was made, and where one of its readers has shown it', () => {
  const settings = { skipsDelays: true }
  const backend = new Backend(fastify(), new Store(), settings)
  const { accounts, groups, groupMessages, store } = backend
  const works = new ProgressStreams(store, new AbortController().signal, settings)
  const readers = new ProductAccess(backend, works)
  const [ana, ben, chloe] = ['ana', 'ben', 'chloe'].map((name) => accounts.create(`${name}@a.b`, 'secret'))
  const maysRead = () => [ana, ben, chloe].map((person) => readers.canRead(person!.id, 'report'))
  const show = (sender: { id: string } | undefined, groupId: string, named: object) =>
    groupMessages.post(groups.byId(groupId)!, {
      sender_user: { id: sender!.id, username: '', avatar_url: '' },
      ...named,
    })

  const own = groups.create(ana!.id, 'Ana')
  const bens = groups.create(ben!.id, 'Ben', { members: [chloe!.id] })
  const both = groups.create(ana!.id, 'Both', { members: [ben!.id] })
  works.start('report', own.id, { events: [] })
  expect(maysRead()).toEqual([true, false, false])

  const card = { content: JSON.stringify({ conversation_id: 'report' }) }
  // Ben has only heard of its id.
  show(ben, bens.id, card)
  show({ id: '0' }, bens.id, card)
  expect(maysRead()).toEqual([true, false, false])
  show(ana, both.id, card)
  expect(maysRead()).toEqual([true, true, false])
  show(ben, bens.id, { payload: { shareUniqueId: 'report' } })
  expect(maysRead()).toEqual([true, true, true])
})
