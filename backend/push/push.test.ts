import { createDecipheriv, createECDH, createPublicKey, hkdfSync, verify } from 'node:crypto'
import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import fastify from 'fastify'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { GroupAssistantActionType } from '../../src/model/message/GroupAssistantActionType'
import { fallbackPushToken, type PushMessage } from '../../src/platform/notifications/PushMessage'
import { createDemoAccounts } from '../accounts/demoAccounts'
import { Backend } from '../Backend'
import { createDemoGroups } from '../groups/demoGroups'
import { type MessagePayload, MessageType } from '../groups/MessagePayload'
import { imUserId } from '../messaging/imUserId'
import { Store } from '../Store'
import { encryptPushMessage } from './encryptPushMessage'

const fromBase64Url = (text: string) => Buffer.from(text, 'base64url')

test('encrypts a message like the example in RFC 8291', () => {
  const keys = {
    p256dh: 'BCVxsr7N_eNgVRqvHtD0zTZsEc6-VV-JvLexhqUzORcxaOzi6-AYWXvTBHm4bjyPjs7Vd8pZGH6SRpkNtoIAiw4',
    auth: 'BTBZMqHH6r4Tts7J_aSIgg',
  }
  const privateKey = fromBase64Url('yfWPiYE-n46HLnH0KqZOF1fJJU3MYrct3AELtAQ-oRw')
  const encrypted = encryptPushMessage(
    'When I grow up, I want to be a watermelon',
    keys,
    privateKey,
    fromBase64Url('DGv6ra1nlYgDCS1FRnbzlw'),
  )
  expect(encrypted.toString('base64url')).toBe(
    'DGv6ra1nlYgDCS1FRnbzlwAAEABBBP4z9KsN6nGRTbVYI_c7VJSPQTBtkgcy27mlmlMoZIIgDll6e3vCYLocInmYWAmS6TlzAC8wEqKK6PBru3jl7A_yl95bQpu6cVPTpK4Mqgkf1CXztLVBSt2Ks3oZwbuwXPXLWyouBWLVWGNWQexSgSxsj_Qulcy4a-fN',
  )
})

/** Fake push service, which decrypts messages like the browser behind it. */
let pushServer: Server
let serverUrl = ''
/** An allowed push service that doesn't respond. */
const unreachableUrl = 'http://127.0.0.1:2/'
let status = 201
let receivedPushes: PushMessage[] = []
let vapidHeaders: string[] = []
const browserKeys = createECDH('prime256v1')
const authSecret = Buffer.alloc(16, 7)
const subscription = (name: string) =>
  JSON.stringify({
    endpoint: `${serverUrl}${name}`,
    keys: { p256dh: browserKeys.getPublicKey('base64url'), auth: authSecret.toString('base64url') },
  })

function decryptPush(encrypted: Buffer): string {
  const [salt, senderPublicKey, ciphertext] = [
    encrypted.subarray(0, 16),
    encrypted.subarray(21, 86),
    encrypted.subarray(86),
  ]
  const derive = (inputKey: Buffer, salt: Buffer, info: Buffer | string, length: number) =>
    Buffer.from(hkdfSync('sha256', inputKey, salt, info, length))
  const keyInfo = Buffer.concat([Buffer.from('WebPush: info\0'), browserKeys.getPublicKey(), senderPublicKey])
  const sharedSecret = derive(browserKeys.computeSecret(senderPublicKey), authSecret, keyInfo, 32)
  const key = derive(sharedSecret, salt, 'Content-Encoding: aes128gcm\0', 16)
  const cipher = createDecipheriv(
    'aes-128-gcm',
    key,
    derive(sharedSecret, salt, 'Content-Encoding: nonce\0', 12),
  )
  cipher.setAuthTag(ciphertext.subarray(-16))
  return Buffer.concat([cipher.update(ciphertext.subarray(0, -16)), cipher.final()])
    .subarray(0, -1)
    .toString()
}

const [ana, ben, chloe] = ['1000000001', '1000000002', '1000000003']
let backend: Backend
/** Notifications that Ana and Ben got over their app's connection. */
let imPushes: string[]

beforeEach(async () => {
  browserKeys.generateKeys()
  ;[receivedPushes, vapidHeaders, status, imPushes] = [[], [], 201, []]
  pushServer = createServer(async (request, response) => {
    const chunks: Buffer[] = []
    for await (const chunk of request) chunks.push(chunk)
    if (status === 201) receivedPushes.push(JSON.parse(decryptPush(Buffer.concat(chunks))))
    vapidHeaders.push(request.headers.authorization!)
    response.writeHead(status).end()
  })
  await new Promise<void>((resolve) => pushServer.listen(0, '127.0.0.1', resolve))
  serverUrl = `http://127.0.0.1:${(pushServer.address() as AddressInfo).port}/`
  backend = new Backend(fastify(), new Store(), {
    skipsDelays: true,
    webPush: { allowedEndpoints: [serverUrl, unreachableUrl], contact: 'mailto:somebody@zorvi.test' },
  })
  createDemoAccounts(backend)
  createDemoGroups(backend)
  for (const [name, id] of Object.entries({ ana, ben })) {
    backend.messaging.connect(
      {
        userId: imUserId(id),
        deviceId: name,
        deviceName: name,
        isCaughtUp: false,
        send(text) {
          const { tell, message } = JSON.parse(text)
          if (tell === 'push') imPushes.push(`${name}: ${message.notification.body}`)
        },
        close() {},
      },
      0,
    )
  }
})
afterEach(async () => {
  await backend.app.close()
  pushServer.close()
})

/** Returns the session id. */
function register(userId: string, token: string, language = 'en'): string {
  const { accounts, push } = backend
  const session = accounts.sessionIdOf(accounts.signIn(accounts.byId(userId)!))
  push.register(userId, { token, language, session })
  return session
}

const groupNamed = (name: string) => backend.groups.all().find((group) => group.name === name)!

function postMessage(senderId: string, payload: MessagePayload, groupName = 'Lisbon in May') {
  const group = groupNamed(groupName)
  const sender_user = backend.groupMessages.userIn(group, senderId)
  return backend.groupMessages.post(group, { message_type: MessageType.chat, sender_user, ...payload })
}

test('sends a notification with a valid VAPID signature to the push service', async () => {
  register(ana, subscription('ana'))
  register(ben, subscription('ben'))
  const { id } = postMessage(ben, { content: 'Tickets are here' })
  await vi.waitFor(() => expect(receivedPushes).toHaveLength(1))

  const { imId } = groupNamed('Lisbon in May')
  expect(receivedPushes[0]).toEqual({
    messageId: id,
    data: {
      type: 'tazuri',
      bundle: JSON.stringify({ groupId: imId }),
      sender_name: 'Ben',
      avatar: '/files/ready/ben.png',
    },
    notification: { title: 'Lisbon in May', body: 'Ben: Tickets are here' },
  })
  expect(imPushes).toEqual([])

  const [, token = '', key = ''] = /^vapid t=(\S+), k=(\S+)$/.exec(vapidHeaders[0]!) ?? []
  expect(key).toBe(backend.push.webPush.publicKey)
  const [header, claims, signature] = token.split('.')
  const [x, y] = [fromBase64Url(key).subarray(1, 33), fromBase64Url(key).subarray(33)].map((part) =>
    part.toString('base64url'),
  )
  const jwk = { kty: 'EC', crv: 'P-256', x: x!, y: y! }
  const publicKey = createPublicKey({ key: jwk, format: 'jwk' })
  const verifyOptions = { key: publicKey, dsaEncoding: 'ieee-p1363' } as const
  expect(verify('sha256', Buffer.from(`${header}.${claims}`), verifyOptions, fromBase64Url(signature!))).toBe(
    true,
  )
  expect(JSON.parse(fromBase64Url(claims!).toString())).toMatchObject({ aud: serverUrl.slice(0, -1) })
})

test.each<[string, number, () => string, boolean]>([
  // condition, response status of the push service, token, whether the phone stays registered
  ['the push service fails', 500, () => subscription('ana'), true],
  ['the subscription has expired', 410, () => subscription('ana'), false],
  [
    'the push service isn’t allowed',
    201,
    () => subscription('ana').replace(serverUrl, 'http://127.0.0.1:1/'),
    true,
  ],
  ['the browser has no push service', 201, () => fallbackPushToken, true],
])('uses the app’s connection if %s', async (_, responseStatus, token, isStillRegistered) => {
  status = responseStatus
  register(ana, token())
  postMessage(ben, { content: 'One' })
  await vi.waitFor(() => expect(imPushes).toEqual(['ana: Ben: One']))
  expect(backend.push.languageOf(ana) !== undefined).toBe(isStillRegistered)
  expect(receivedPushes).toEqual([])
})

test.each([
  ['the thumbnail of an image', { attachment_thumbail_url: '/files/small.jpg' }, '/files/small.jpg'],
  ['no image without a thumbnail, as phones download a whole GIF before they notify', {}, undefined],
])('a notification has %s', async (_, thumbnail, image) => {
  register(ana, subscription('ana'))
  postMessage(ben, {
    attachments: [{ attachment_type: 1, attachment_url: '/files/whole.gif', ...thumbnail }],
  })
  await vi.waitFor(() => expect(receivedPushes).toHaveLength(1))
  expect(receivedPushes[0]!.data.image).toBe(image)
})

test('doesn’t interpret Markdown in messages from users', async () => {
  register(ana, fallbackPushToken)
  postMessage(ben, { content: '- 5 °C in __init__' })
  await vi.waitFor(() => expect(imPushes).toEqual(['ana: Ben: - 5 °C in __init__']))
})

test('invalid keys are unregistered and don’t affect other members', async () => {
  register(ana, subscription('ana').replace(/"p256dh":"[^"]*"/, '"p256dh":"AAAA"'))
  register(chloe, subscription('chloe'))
  for (const count of [1, 2]) {
    postMessage(ben, { content: String(count) })
    await vi.waitFor(() => expect(receivedPushes).toHaveLength(count))
  }
  // The invalid subscription was deleted after the first message.
  expect(imPushes).toEqual(['ana: Ben: 1'])
})

test('an unreachable push service doesn’t affect members with another one', async () => {
  register(ana, subscription('ana').replace(serverUrl, unreachableUrl))
  register(chloe, subscription('chloe'))
  for (const count of [1, 2]) {
    postMessage(ben, { content: String(count) })
    await vi.waitFor(() => expect(imPushes).toHaveLength(count))
  }
  await vi.waitFor(() => expect(receivedPushes).toHaveLength(2))
})

test('notifies the latest phone of each member, unless they muted the group or signed out', async () => {
  const first = register(ana, fallbackPushToken)
  const second = register(ana, fallbackPushToken, 'es')
  backend.push.unregister(ana, first)
  register(ben, fallbackPushToken)
  const { id } = groupNamed('Lisbon in May')
  backend.groups.updateMember(id, ben, { isMuted: true })
  const attachments = [{ attachment_type: 1, attachment_url: '/files/1.jpg', file_name: 'IMG_1.jpg' }]
  postMessage(chloe, { content: '', attachments })
  expect(imPushes).toEqual(['ana: Chloe: Imagen'])

  backend.push.unregister(ana, second)
  register(ben, fallbackPushToken)
  backend.accounts.signOutEverywhere(ben)
  postMessage(chloe, { content: 'Nobody?' }, 'Sunday Supper')
  register(ana, fallbackPushToken)
  postMessage(chloe, { content: 'Ana?' }, 'Sunday Supper')
  await vi.waitFor(() => expect(imPushes).toContain('ana: Chloe: Ana?'))
  expect(imPushes).toHaveLength(2)
})

test('notifies members in a call of written messages, but not of spoken ones', async () => {
  register(ana, fallbackPushToken)
  backend.messageNotifications.isInCall = (_, userId) => userId === ana
  const group = groupNamed('Lisbon in May')
  postMessage(ben, { content: 'Can you hear me?', inputType: 1 })
  backend.groupMessages.post(group, { content: 'Loud and clear!' })
  postMessage(chloe, { content: 'Missed the call' })
  const streamed = backend.groupMessages.post(group, { content: 'Rome,', streaming_type: 0 })
  backend.groupMessages.edit(streamed.id, { content: 'Rome, then.', streaming_type: 1 })
  backend.messageNotifications.notify(streamed)
  backend.groupMessages.post(group, { content: 'Two trains:\n\n- 8:00\n- 9:00' })
  await vi.waitFor(() => expect(imPushes).toHaveLength(3))
  expect(imPushes).toEqual([
    'ana: Chloe: Missed the call',
    'ana: Zorvi: Rome, then.',
    expect.stringContaining('8:00'),
  ])
})

test('notifies members outside a call only of its first sentence', async () => {
  register(ana, fallbackPushToken)
  const startCall = () => backend.groupMessages.postNotice(groupNamed('Lisbon in May'), 'voice_call_started')
  startCall()
  for (const content of ['Hello!', 'Hello?', 'Hello??']) postMessage(ben, { content, inputType: 1 })
  const invitation = { message_type: MessageType.game_card, content: 'Grey Point' }
  backend.groupMessages.post(groupNamed('Lisbon in May'), invitation)
  startCall()
  postMessage(ben, { content: 'Back again', inputType: 1 })
  await vi.waitFor(() => expect(imPushes).toHaveLength(3))
  expect(imPushes).toEqual(['ana: Ben: Hello!', 'ana: Zorvi: Grey Point', 'ana: Ben: Back again'])
})

test('notifies only the user who asked that they have reached a limit', async () => {
  register(ana, fallbackPushToken)
  register(ben, fallbackPushToken)
  const translation = { limit_type: 'credits' }
  const content = 'You’re out of credits.'
  backend.groupMessages.post(groupNamed('Lisbon in May'), { content, translation, executor_id: ana })
  postMessage(chloe, { content: 'Oh no' })
  await vi.waitFor(() => expect(imPushes).toContain('ben: Chloe: Oh no'))
  expect(imPushes).toEqual([`ana: Zorvi: ${content}`, 'ana: Chloe: Oh no', 'ben: Chloe: Oh no'])
})

test('replaces the notification of a recalled message only if it is the newest', async () => {
  for (const [name, id] of Object.entries({ ana, chloe })) register(id, subscription(name))
  backend.contacts.addOrRename(chloe, ben, 'Benny')
  const recall = ({ id }: { id: string }) => {
    const recalledMessages = backend.groupMessages.recall(
      groupNamed('Lisbon in May'),
      backend.messaging.message(id)!,
    )
    backend.messageNotifications.notifyRecall(recalledMessages)
  }
  const receivedTexts = () =>
    receivedPushes.map(({ messageId, notification }) => [messageId, notification?.body])
  const [first, second] = [postMessage(ben, { content: 'One' }), postMessage(ben, { content: 'Two' })]
  await vi.waitFor(() => expect(receivedPushes).toHaveLength(4))
  const texts = receivedPushes.map(({ notification }) => notification?.body).sort()
  expect(texts).toEqual(['Ben: One', 'Ben: Two', 'Benny: One', 'Benny: Two'])
  receivedPushes = []
  recall(first)
  recall(second)
  await vi.waitFor(() => expect(receivedTexts()).toEqual([[second.id, 'Benny recalled a message.']]))

  // Chloe isn't notified of Ana's limit, so her notification still shows the message.
  const third = postMessage(ben, { content: 'Three' })
  const limit = {
    content: 'You’re out of credits.',
    translation: { limit_type: 'credits' },
    executor_id: ana,
  }
  backend.groupMessages.post(groupNamed('Lisbon in May'), limit)
  await vi.waitFor(() => expect(receivedPushes).toHaveLength(4))
  receivedPushes = []
  recall(third)
  await vi.waitFor(() => expect(receivedTexts()).toEqual([[third.id, 'Benny recalled a message.']]))

  // The assistant's answer is recalled with Ben's question.
  const question = postMessage(ben, { content: 'Four?' })
  const { reference: question_id } = backend.messaging.message(question.id)!
  const answer = backend.groupMessages.post(groupNamed('Lisbon in May'), {
    content: 'Five!',
    streaming_type: 1,
    question_id,
  })
  await vi.waitFor(() => expect(receivedPushes).toHaveLength(5))
  receivedPushes = []
  recall(question)
  await vi.waitFor(() => expect(receivedTexts()).toEqual([[answer.id, 'Benny recalled a message.']]))

  // Stories in games aren't streamed, just like what the assistant says in a call.
  const fifth = postMessage(ben, { content: 'Five' })
  backend.groupMessages.post(groupNamed('Lisbon in May'), { content: 'The door creaks.' })
  await vi.waitFor(() => expect(receivedPushes).toHaveLength(5))
  receivedPushes = []
  recall(fifth)
  const sixth = postMessage(ben, { content: 'Six' })
  await vi.waitFor(() => expect(receivedPushes).toHaveLength(2))
  expect(receivedTexts().map(([id]) => id)).toEqual([sixth.id, sixth.id])
})

const { generateThingStart, generateThingEnd } = GroupAssistantActionType
const report = { content: '{"title":"Trains"}', payload: { title: 'Trains' } }
test.each<[MessagePayload, string | undefined]>([
  [{ content: '**Bold** plans' }, 'Zorvi: Bold plans'],
  [{ content: 'R&D; then lunch' }, 'Zorvi: R&D; then lunch'],
  [{ message_type: MessageType.system, content: 'Ben has left' }, undefined],
  [{ assistant_action_type: generateThingStart, ...report }, undefined],
  [{ assistant_action_type: generateThingEnd, ...report }, 'Zorvi: Trains'],
  [{ content: 'Half an ans', streaming_type: 0 }, undefined],
])('notification text: %j → %s', async (payload, expectedPush) => {
  register(ana, fallbackPushToken)
  backend.groupMessages.post(groupNamed('Lisbon in May'), payload)
  postMessage(ben, { content: 'And then?' })
  await vi.waitFor(() => expect(imPushes).toContain('ana: Ben: And then?'))
  expect(imPushes).toEqual([...(expectedPush ? [`ana: ${expectedPush}`] : []), 'ana: Ben: And then?'])
})
