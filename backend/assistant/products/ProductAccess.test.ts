/*
 * Builds a backend with three accounts and checks after the posts which of them can read one
 * report. Access starts with Ana's group alone and spreads only through posted messages. The steps
 * share one store and build on each other, so their order matters: Ben's first card grants
 * nothing, and his last one works because Ana's card came in between.
 */
import fastify from 'fastify'
import { expect, test } from 'vitest'
import { Backend } from '../../Backend'
import { Store } from '../../Store'
import { ProgressStreams } from '../stream/ProgressStreams'
import { ProductAccess } from './ProductAccess'

test('gives a group access to a report that was made there or shared by a reader', () => {
  const settings = { skipsDelays: true }
  const backend = new Backend(fastify(), new Store(), settings)
  const { accounts, groups, groupMessages, store } = backend
  const progressStreams = new ProgressStreams(store, new AbortController().signal, settings)
  const productAccess = new ProductAccess(backend, progressStreams)
  const [ana, ben, chloe] = ['ana', 'ben', 'chloe'].map((name) => accounts.create(`${name}@a.b`, 'secret'))
  const canRead = () => [ana, ben, chloe].map((user) => productAccess.canRead(user!.id, 'report'))
  const share = (sender: { id: string } | undefined, groupId: string, product: object) =>
    groupMessages.post(groups.byId(groupId)!, {
      sender_user: { id: sender!.id, username: '', avatar_url: '' },
      ...product,
    })

  const anasGroup = groups.create(ana!.id, 'Ana')
  const bensGroup = groups.create(ben!.id, 'Ben', { members: [chloe!.id] })
  const sharedGroup = groups.create(ana!.id, 'Both', { members: [ben!.id] })
  progressStreams.start('report', anasGroup.id, { events: [] })
  expect(canRead()).toEqual([true, false, false])

  const card = { content: JSON.stringify({ conversation_id: 'report' }) }
  // Ben only knows the report's id.
  share(ben, bensGroup.id, card)
  share({ id: '0' }, bensGroup.id, card)
  expect(canRead()).toEqual([true, false, false])
  // Ana reads through her own group, so her card opens the report to the members of "Both". Chloe
  // isn't one of them.
  share(ana, sharedGroup.id, card)
  expect(canRead()).toEqual([true, true, false])
  // Ben is a reader by now, so the group that gained nothing from his first card gets access. The
  // id arrives in the payload this time, not in the content.
  share(ben, bensGroup.id, { payload: { shareUniqueId: 'report' } })
  expect(canRead()).toEqual([true, true, true])
})
