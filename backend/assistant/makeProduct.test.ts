import fastify from 'fastify'
import { expect, test, vi } from 'vitest'
import { addReadyAccounts } from '../accounts/readyAccounts'
import { Backend } from '../Backend'
import type { MessagePayload } from '../groups/MessagePayload'
import { Store } from '../Store'
import { assistantRoutes } from './assistantRoutes'

const [ana, ben] = ['1000000001', '1000000002']

function start() {
  const store = new Store()
  const backend = new Backend(fastify(), store, { isHurried: true })
  addReadyAccounts(backend)
  assistantRoutes(backend)
  return { store, backend, group: backend.groups.create(ana, 'Friends') }
}

test.each([
  [
    'a photo',
    { content: '', attachments: [{ attachment_type: 1, attachment_url: 'http://localhost/lake' }] },
  ],
  [
    'a question to Ana',
    { content: 'Who is coming?', mention_users: [{ id: ana, username: 'Ana', avatar_url: '' }] },
  ],
])(
  'what Ana says after %s from Ben is no order, though the assistant had asked her something',
  async (_, said) => {
    const { store, backend, group } = start()
    const { groupMessages, messaging } = backend
    const say = (id: string, payload: MessagePayload) =>
      groupMessages.post(group, { message_type: 1, sender_user: groupMessages.person(group, id), ...payload })
    const order = async () => {
      say(ana, { message_type: 6, content: 'make slides' })
      await vi.waitFor(() =>
        expect(groupMessages.read(messaging.allMessages().at(-1)!)).toMatchObject({ streaming_type: 1 }),
      )
    }
    const inHand = () => store.collection('assistant.questions').all().length

    await order()
    // Nor is the same order once more an answer.
    await order()
    say(ben, said)
    say(ana, { content: 'All of us, at the lake' })
    expect(inHand()).toBe(0)
    await order()
    say(ana, { content: 'Lakes' })
    expect(inHand()).toBe(1)
  },
)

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
  const { store, backend, group } = start()
  const purse = backend.credits.open(ana)

  const asker = backend.groupMessages.person(group, ana)
  backend.fulfilWish(group, asker, { kind: 'slides', topic: 'tea' }, 'en', '')
  callOff(backend, group.id)
  await new Promise((resolve) => setTimeout(resolve, 50))

  expect(store.collection('assistant.products').all()).toEqual([])
  expect(backend.credits.open(ana)).toEqual(purse)
})
