import fastify from 'fastify'
import { expect, test, vi } from 'vitest'
import { AttachmentCode } from '../../src/model/message/GroupChatAttachmentsModel'
import { getReportContent } from '../../src/model/product/productEndpoints'
import { getFinishedTaskSteps } from '../../src/model/task/taskEndpoints'
import { createDemoAccounts } from '../accounts/demoAccounts'
import { Backend } from '../Backend'
import { GroupMembership } from '../groups/GroupMembership'
import { type MessagePayload, MessageType } from '../groups/MessagePayload'
import { Store } from '../Store'
import { startAssistant } from './startAssistant'

const [ana, ben] = ['1000000001', '1000000002']

function startBackend() {
  const store = new Store()
  const backend = new Backend(fastify(), store, { skipsDelays: true })
  createDemoAccounts(backend)
  startAssistant(backend)
  return { store, backend, group: backend.groups.create(ana, 'Friends') }
}

test.each([
  [
    'a photo',
    {
      content: '',
      attachments: [{ attachment_type: AttachmentCode.image, attachment_url: 'http://localhost/lake' }],
    },
  ],
  [
    'a question to Ana',
    { content: 'Who is coming?', mention_users: [{ id: ana, username: 'Ana', avatar_url: '' }] },
  ],
])(
  'ignores what Ana says after %s from Ben, although the assistant has asked her for a topic',
  async (_, message) => {
    const { store, backend, group } = startBackend()
    const { groupMessages, messaging } = backend
    const say = (id: string, payload: MessagePayload) =>
      groupMessages.post(group, {
        message_type: MessageType.chat,
        sender_user: groupMessages.userIn(group, id),
        ...payload,
      })
    const requestProduct = async () => {
      say(ana, { message_type: MessageType.atAssistant, content: 'make slides' })
      await vi.waitFor(() =>
        expect(groupMessages.parsePayload(messaging.allMessages().at(-1)!)).toMatchObject({
          streaming_type: 1,
        }),
      )
    }
    const countOpenQuestions = () => store.collection('assistant.questions').all().length

    await requestProduct()
    // Repeating the request doesn't answer it either.
    await requestProduct()
    say(ben, message)
    say(ana, { content: 'All of us, at the lake' })
    expect(countOpenQuestions()).toBe(0)
    await requestProduct()
    say(ana, { content: 'Lakes' })
    expect(countOpenQuestions()).toBe(1)
  },
)

test.each([
  [
    'without a mention, right after the assistant’s question',
    'make slides',
    { content: 'I need a picture of you' },
  ],
  [
    'with an attached file',
    'hello',
    {
      message_type: MessageType.atAssistant,
      content: 'A picture of you',
      attachments: [{ attachment_type: AttachmentCode.file, file_name: 'us.pdf' }],
    },
  ],
])('asks before it carries out a request %s', async (_, firstMessage, message: MessagePayload) => {
  const { store, backend, group } = startBackend()
  const { groupMessages, messaging } = backend
  const sender_user = groupMessages.userIn(group, ana)
  const latestPayload = () => groupMessages.parsePayload(messaging.allMessages().at(-1)!)
  groupMessages.post(group, { sender_user, message_type: MessageType.atAssistant, content: firstMessage })
  await vi.waitFor(() => expect(latestPayload()).toMatchObject({ streaming_type: 1 }))
  groupMessages.post(group, { sender_user, message_type: MessageType.chat, ...message })
  await vi.waitFor(() => expect(latestPayload().content).toContain('image of “**you**”?'))
  expect(store.collection('assistant.tasks').all()).toEqual([])
})

test.each([
  ['draw a cat', 'image of “**a cat**”'],
  ['draw this', 'golden'],
  ['zeichne das', 'golden'],
  ['우리 가족 사진이야', '노을빛'],
])('answers a photo with the text "%s" with "%s"', async (content, answer) => {
  const { backend, group } = startBackend()
  const { groupMessages, messaging } = backend
  groupMessages.post(group, {
    sender_user: groupMessages.userIn(group, ana),
    message_type: MessageType.atAssistant,
    content,
    attachments: [{ attachment_type: AttachmentCode.image, attachment_url: 'http://localhost/lake' }],
  })
  await vi.waitFor(() =>
    expect(groupMessages.parsePayload(messaging.allMessages().at(-1)!).content).toContain(answer),
  )
})

test.each([
  [
    'somebody says stop',
    ({ groupMessages, groups }: Backend, id: string) =>
      groupMessages.post(groups.byId(id)!, {
        sender_user: groupMessages.userIn(groups.byId(id)!, ana),
        message_type: MessageType.atAssistant,
        content: 'stop',
      }),
  ],
  ['the last member leaves', ({ groups }: Backend, id: string) => groups.removeMember(id, ana)],
])('makes and charges nothing if %s while the assistant is still thinking', async (_, cancel) => {
  const { store, backend, group } = startBackend()
  const accountBefore = backend.credits.refreshAccount(ana)

  backend.groupMessages.post(group, {
    sender_user: backend.groupMessages.userIn(group, ana),
    message_type: MessageType.atAssistant,
    content: 'slides about tea',
  })
  cancel(backend, group.id)
  await new Promise((resolve) => setTimeout(resolve, 50))

  expect(store.collection('assistant.products').all()).toEqual([])
  expect(backend.credits.refreshAccount(ana)).toEqual(accountBefore)
})

test.each([
  ['research black holes for school', []],
  ['Draw a birthday card. She likes dogs', ['birthday-cake', 'dog']],
])('the cover of “%s” shows the things %j', async (content, things) => {
  const { store, backend, group } = startBackend()
  store.collection('assistant.addresses').put(ana, 'http://localhost')
  const sender_user = backend.groupMessages.userIn(group, ana)
  backend.groupMessages.post(group, { sender_user, message_type: MessageType.atAssistant, content })
  await vi.waitFor(() => expect(store.collection('assistant.products').all()).toHaveLength(1))
  expect(store.collection('assistant.products').all()).toMatchObject([{ cast: { things } }])
})

test('lets members read a report once it is done, and refunds a report that was stopped', async () => {
  const { store, backend, group } = startBackend()
  const authorization = `Bearer ${backend.accounts.signIn(backend.accounts.byId(ana)!)}`
  const headers = { authorization }
  const read = async (conversation_id: string) => {
    const payload = { conversation_id }
    const url = getFinishedTaskSteps.path.replace(':conversation_id', conversation_id)
    const responses = [
      await backend.app.inject({ method: 'POST', url: getReportContent.path, headers, payload }),
      await backend.app.inject({ url, headers }),
    ]
    return [responses[0]!.statusCode, responses[1]!.json().messages?.length > 0]
  }
  const say = (content: string) => {
    const sender_user = backend.groupMessages.userIn(group, ana)
    backend.groupMessages.post(group, { sender_user, message_type: MessageType.atAssistant, content })
  }
  const requestProduct = async (request: string) => {
    say(request)
    const streams = store.collection('assistant.works')
    const streamCount = streams.all().length
    return vi.waitFor(() => streams.entries()[streamCount]![0])
  }
  await read('')

  expect(await read(await requestProduct('research tea'))).toEqual([200, true])
  const balance = () => backend.credits.balance(ana).daily
  const balanceBefore = balance()
  const stopped = await requestProduct('research coffee (slow)')
  expect([balance() < balanceBefore, ...(await read(stopped))]).toEqual([true, 404, false])
  say('stop')
  expect([balance(), (await read(stopped))[0]]).toEqual([balanceBefore, 404])
})

test('keeps a group name that the assistant was asked to set when a member joins', async () => {
  const { backend, group } = startBackend()
  const { accounts, groupMessages, groups } = backend
  groups.update(group.id, { isUnnamed: true })
  const sender_user = groupMessages.userIn(group, ana)
  groupMessages.post(group, {
    sender_user,
    message_type: MessageType.atAssistant,
    content: 'rename to Picnic',
  })
  await vi.waitFor(() => expect(groups.byId(group.id)!.name).toBe('Picnic'))
  new GroupMembership(backend).join(groups.byId(group.id)!, accounts.byId(ben)!, 'share_code')
  expect(groups.byId(group.id)!.name).toBe('Picnic')
})
