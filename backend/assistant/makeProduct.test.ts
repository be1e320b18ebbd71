import fastify from 'fastify'
import { expect, test, vi } from 'vitest'
import { getReportContent } from '../../src/model/product/productCalls'
import { getTaskHistory } from '../../src/model/task/taskCalls'
import { createDemoAccounts } from '../accounts/demoAccounts'
import { Backend } from '../Backend'
import { GroupMembership } from '../groups/GroupMembership'
import type { MessagePayload } from '../groups/MessagePayload'
import { Store } from '../Store'
import { assistantRoutes } from './assistantRoutes'

const [ana, ben] = ['1000000001', '1000000002']

function startBackend() {
  const store = new Store()
  const backend = new Backend(fastify(), store, { skipsDelays: true })
  createDemoAccounts(backend)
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
    const { store, backend, group } = startBackend()
    const { groupMessages, messaging } = backend
    const say = (id: string, payload: MessagePayload) =>
      groupMessages.post(group, { message_type: 1, sender_user: groupMessages.userIn(group, id), ...payload })
    const order = async () => {
      say(ana, { message_type: 6, content: 'make slides' })
      await vi.waitFor(() =>
        expect(groupMessages.parsePayload(messaging.allMessages().at(-1)!)).toMatchObject({
          streaming_type: 1,
        }),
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
  ['said to a friend, right behind its question', 'make slides', { content: 'I need a picture of you' }],
  [
    'that comes with a file',
    'hello',
    {
      message_type: 6,
      content: 'A picture of you',
      attachments: [{ attachment_type: 3, file_name: 'us.pdf' }],
    },
  ],
])('an order %s is asked back before it costs', async (_, before, said: MessagePayload) => {
  const { store, backend, group } = startBackend()
  const { groupMessages, messaging } = backend
  const sender_user = groupMessages.userIn(group, ana)
  const newest = () => groupMessages.parsePayload(messaging.allMessages().at(-1)!)
  groupMessages.post(group, { sender_user, message_type: 6, content: before })
  await vi.waitFor(() => expect(newest()).toMatchObject({ streaming_type: 1 }))
  groupMessages.post(group, { sender_user, message_type: 1, ...said })
  await vi.waitFor(() => expect(newest().content).toContain('image of “**you**”?'))
  expect(store.collection('assistant.tasks').all()).toEqual([])
})

test.each([
  [
    'somebody says stop',
    ({ groupMessages, groups }: Backend, id: string) =>
      groupMessages.post(groups.byId(id)!, {
        sender_user: groupMessages.userIn(groups.byId(id)!, ana),
        message_type: 6,
        content: 'stop',
      }),
  ],
  ['the last person leaves', ({ groups }: Backend, id: string) => groups.removeMember(id, ana)],
])('an order that is still thought about when %s is neither made nor paid', async (_, callOff) => {
  const { store, backend, group } = startBackend()
  const purse = backend.credits.accountOf(ana)

  const asker = backend.groupMessages.userIn(group, ana)
  backend.startAssistantTask(group, asker, { kind: 'slides', topic: 'tea' }, 'en')
  callOff(backend, group.id)
  await new Promise((resolve) => setTimeout(resolve, 50))

  expect(store.collection('assistant.products').all()).toEqual([])
  expect(backend.credits.accountOf(ana)).toEqual(purse)
})

test('a report can be read once it is done, and not at all when it was stopped: that costs nothing', async () => {
  const { store, backend, group } = startBackend()
  const authorization = `Bearer ${backend.accounts.signIn(backend.accounts.byId(ana)!)}`
  const headers = { authorization }
  const read = async (conversation_id: string) => {
    const payload = { conversation_id }
    const url = getTaskHistory.path.replace(':conversation_id', conversation_id)
    const replies = [
      await backend.app.inject({ method: 'POST', url: getReportContent.path, headers, payload }),
      await backend.app.inject({ url, headers }),
    ]
    return [replies[0]!.statusCode, replies[1]!.json().messages?.length > 0]
  }
  const say = (content: string) => {
    const sender_user = backend.groupMessages.userIn(group, ana)
    backend.groupMessages.post(group, { sender_user, message_type: 6, content })
  }
  const order = async (wish: string) => {
    say(wish)
    const works = store.collection('assistant.works')
    const before = works.all().length
    return vi.waitFor(() => works.entries()[before]![0])
  }
  await read('')

  expect(await read(await order('research tea'))).toEqual([200, true])
  const balance = () => backend.credits.balance(ana).daily
  const before = balance()
  const stopped = await order('research coffee (slow)')
  expect([balance() < before, ...(await read(stopped))]).toEqual([true, 404, false])
  say('stop')
  expect([balance(), (await read(stopped))[0]]).toEqual([before, 404])
})

test('a group that the assistant was asked to name keeps its name when somebody comes', async () => {
  const { backend, group } = startBackend()
  const { accounts, groupMessages, groups } = backend
  groups.update(group.id, { isUnnamed: true })
  const sender_user = groupMessages.userIn(group, ana)
  groupMessages.post(group, { sender_user, message_type: 6, content: 'rename to Picnic' })
  await vi.waitFor(() => expect(groups.byId(group.id)!.name).toBe('Picnic'))
  new GroupMembership(backend).join(groups.byId(group.id)!, accounts.byId(ben)!, 'share_code')
  expect(groups.byId(group.id)!.name).toBe('Picnic')
})
