import 'fake-indexeddb/auto'
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { TestDevice } from '../../src/platform/im/testing/TestDevice'
import { TestService } from '../../src/platform/im/testing/TestService'
import { createApp } from '../createApp'
import { assistantId } from '../groups/Groups'
import { ContentType } from '../groups/MessagePayload'
import { Store } from '../Store'

const folder = mkdtempSync(join(tmpdir(), 'zorvi-restarts-'))
const ana = '1000000001'

type CallApi = (path: string, body: object) => Promise<Record<string, unknown>>
type SendText = (groupId: unknown, content: string) => Promise<void>

/** Runs a back end and returns the lines in its journal. */
async function recordJournal(
  act: (callApi: CallApi, sendText: SendText, lines: () => string[]) => Promise<void>,
) {
  const path = join(mkdtempSync(join(folder, 'whole-')), 'state')
  const service = new TestService(path)
  await service.start()
  const bearer = await service.signIn('ana@zorvi.test')
  const login = await service.post('/api/agora/generate_user_token', {}, bearer)
  const device = new TestDevice(service)
  const { client } = device.openTab()
  client.startCallbacks()
  await client.login(String(login.agora_user_id), String(login.token))
  const sendText: SendText = async (groupId, content) => {
    const payload = { sender_user: { id: ana }, content, content_type: 1, message_type: 1 }
    const params = { app_customexts: JSON.stringify(payload) }
    await client.send(client.createMessage(String(groupId), 'group_chat', params))
  }
  const lines = () => readFileSync(path, 'utf8').trimEnd().split('\n')
  await act((path, body) => service.post(path, body, bearer), sendText, lines)
  device.close()
  await service.stop()
  return lines()
}

/** Starts a back end with the journal of one that was killed, and waits until it has done the remaining work. */
async function restartFrom(journal: string[], isDone: (store: Store) => void) {
  const path = join(folder, 'killed')
  writeFileSync(path, journal.join('\n'))
  const store = new Store(path)
  const app = createApp(store, { skipsDelays: true })
  await app.ready()
  await vi.waitFor(() => isDone(store))
  await app.close()
  const answers = store
    .collection<{ params: { app_data: string } }>('im.messages')
    .all()
    .map(({ params }) => JSON.parse(params.app_data))
    .filter(
      ({ sender_user: sender, content_type: type }) =>
        sender.id === assistantId && type !== ContentType.welcomeToZorvi,
    )
  const account = store.collection<{ movements: { title: string }[] }>('credits').get(ana)
  return { answers, charges: account?.movements.map(({ title }) => title) }
}

test('answers each request once and charges for it once, no matter when the back end is killed', async () => {
  const journal = await recordJournal(async (callApi, sendText, lines) => {
    const group = await callApi('/api/group_chat/create_group_zorvi', {})
    for (const request of ['6 * 7', 'draw a lighthouse']) await sendText(group.third_chat_group_id, request)
    await vi.waitFor(() => expect(lines().at(-1)).toContain('complete_task'))
  })
  const restartAndSummarize = async (lines: string[]) => {
    const { answers, charges } = await restartFrom(lines, (store) => {
      const open = ['questions', 'tasks', 'unfinished'].map((name) => store.collection(`assistant.${name}`))
      expect(open.flatMap((collection) => collection.all())).toEqual([])
    })
    const actions = answers.map(({ assistant_action_type: action }) => action).sort()
    return { actions, sums: answers.filter(({ content }) => content === 'That’s **42**.').length, charges }
  }
  const expected = await restartAndSummarize(journal)
  expect(expected).toMatchObject({ sums: 1, charges: expect.arrayContaining(['A lighthouse']) })

  const requestIndex = journal.findIndex((line) => line.includes('draw a lighthouse'))
  for (let lineCount = requestIndex + 1; lineCount < journal.length; lineCount++) {
    expect(await restartAndSummarize(journal.slice(0, lineCount)), journal[lineCount]).toEqual(expected)
  }
})

test('continues a story and answers its player, no matter when the back end is killed', async () => {
  let firstAnswerIndex = 0
  const journal = await recordJournal(async (callApi, sendText, lines) => {
    const game = { source: 2, is_pre_existing_artifact: false, cardinality: 1, game_id: 'grey-point' }
    const { third_chat_group_id: groupId } = await callApi('/api/group_chat/create_game_group', game)
    const waitForQuestion = () => vi.waitFor(() => expect(lines().at(-1)).toContain('preset_replies'))
    await waitForQuestion()
    firstAnswerIndex = lines().length + 1
    for (const answer of ['I sing a song to the sea', 'Take the storm lantern']) {
      await sendText(groupId, answer)
      await waitForQuestion()
    }
  })
  const restartAndSummarize = async (lines: string[]) => {
    const { answers, charges } = await restartFrom(lines, (store) => {
      const [play] = store.collection<{ answers: unknown[]; due: unknown[] }>('games.plays').all()
      expect(play).toMatchObject({ answers: [], due: [] })
      const message = store.collection<{ params: { app_data: string } }>('im.messages').all().at(-1)!
      expect(message.params.app_data).toContain('preset_replies')
    })
    return [...answers.map(({ content }) => content), charges]
  }
  const expected = await restartAndSummarize(journal)
  expect(expected.join()).toContain('The lantern hisses')
  for (let lineCount = firstAnswerIndex; lineCount < journal.length; lineCount++) {
    const texts = await restartAndSummarize(journal.slice(0, lineCount))
    // Leaves out the answer that the player hadn't sent yet.
    expect(texts, journal[lineCount]).toEqual(expected.slice(0, texts.length - 1).concat(expected.slice(-1)))
  }
})

test('after a restart, answers an open question about a very long quote within 3 seconds', async () => {
  const store = new Store()
  const app = createApp(store, { skipsDelays: true })
  const [group] = store.collection<{ id: string }>('groups').all()
  const question = { text: 'make slides of this', quoted: 'Volcano and tea. '.repeat(4000), language: 'en' }
  store
    .collection('assistant.questions')
    .put('1', { ...question, messageId: '1', photos: [], groupId: group!.id, userId: ana })
  const start = performance.now()
  await app.ready()
  await vi.waitFor(() => expect(store.collection('assistant.products').all()).toHaveLength(1))
  expect(performance.now() - start).toBeLessThan(3000)
  await app.close()
})
