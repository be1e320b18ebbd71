import 'fake-indexeddb/auto'
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test, vi } from 'vitest'
import { TestDevice } from '../../src/platform/im/testing/TestDevice'
import { TestService } from '../../src/platform/im/testing/TestService'
import { createApp } from '../createApp'
import { Store } from '../Store'

const folder = mkdtempSync(join(tmpdir(), 'zorvi-restarts-'))
const ana = '1000000001'

type CallApi = (path: string, body: object) => Promise<Record<string, unknown>>
type SendText = (groupId: unknown, content: string) => Promise<void>

/** What a back end has written down at the end of all this. */
async function recordJournal(use: (call: CallApi, say: SendText, lines: () => string[]) => Promise<void>) {
  const path = join(mkdtempSync(join(folder, 'whole-')), 'state')
  const service = new TestService(path)
  await service.start()
  const bearer = await service.signIn('ana@zorvi.test')
  const login = await service.post('/api/agora/generate_user_token', {}, bearer)
  const device = new TestDevice(service)
  const { client } = device.openTab()
  client.startCallbacks()
  await client.login(String(login.agora_user_id), String(login.token))
  const say: SendText = async (groupId, content) => {
    const payload = { sender_user: { id: ana }, content, content_type: 1, message_type: 1 }
    const params = { app_customexts: JSON.stringify(payload) }
    await client.send(client.createMessage(String(groupId), 'group_chat', params))
  }
  const lines = () => readFileSync(path, 'utf8').trimEnd().split('\n')
  await use((path, body) => service.post(path, body, bearer), say, lines)
  device.close()
  await service.stop()
  return lines()
}

/** A back end that was killed when it had written this, once it has done what was left to do. */
async function restartFrom(journal: string[], isDone: (store: Store) => void) {
  const path = join(folder, 'killed')
  writeFileSync(path, journal.join('\n'))
  const store = new Store(path)
  const app = createApp(store, { skipsDelays: true })
  await app.ready()
  await vi.waitFor(() => isDone(store))
  await app.close()
  const said = store
    .collection<{ params: { app_data: string } }>('im.messages')
    .all()
    .map(({ params }) => JSON.parse(params.app_data))
    .filter(({ sender_user: sender, content_type: type }) => sender.id === '0' && type !== 9)
  const purse = store.collection<{ movements: { title: string }[] }>('credits').get(ana)
  return { said, paid: purse?.movements.map(({ title }) => title) }
}

test('killed at any moment, the back end ends each wish once, and takes its price once', async () => {
  const journal = await recordJournal(async (call, say, lines) => {
    const group = await call('/api/group_chat/create_group_zorvi', {})
    for (const wish of ['6 * 7', 'draw a lighthouse']) await say(group.third_chat_group_id, wish)
    await vi.waitFor(() => expect(lines().at(-1)).toContain('complete_task'))
  })
  const outcome = async (lines: string[]) => {
    const { said, paid } = await restartFrom(lines, (store) => {
      const open = ['questions', 'tasks', 'unfinished'].map((name) => store.collection(`assistant.${name}`))
      expect(open.flatMap((collection) => collection.all())).toEqual([])
    })
    const actions = said.map(({ assistant_action_type: action }) => action).sort()
    return { actions, sums: said.filter(({ content }) => content === 'That’s **42**.').length, paid }
  }
  const whole = await outcome(journal)
  expect(whole).toMatchObject({ sums: 1, paid: expect.arrayContaining(['A lighthouse']) })

  const asked = journal.findIndex((line) => line.includes('draw a lighthouse'))
  for (let written = asked + 1; written < journal.length; written++) {
    expect(await outcome(journal.slice(0, written)), journal[written]).toEqual(whole)
  }
})

test('a story goes on where it was killed, and leaves no player unanswered', async () => {
  let answered = 0
  const journal = await recordJournal(async (call, say, lines) => {
    const game = { source: 2, is_pre_existing_artifact: false, cardinality: 1, game_id: 'grey-point' }
    const { third_chat_group_id: room } = await call('/api/group_chat/create_game_group', game)
    const isAsked = () => vi.waitFor(() => expect(lines().at(-1)).toContain('preset_replies'))
    await isAsked()
    answered = lines().length + 1
    for (const answer of ['I sing a song to the sea', 'Take the storm lantern']) {
      await say(room, answer)
      await isAsked()
    }
  })
  const outcome = async (lines: string[]) => {
    const { said, paid } = await restartFrom(lines, (store) => {
      const [play] = store.collection<{ answers: unknown[]; due: unknown[] }>('games.plays').all()
      expect(play).toMatchObject({ answers: [], due: [] })
      const message = store.collection<{ params: { app_data: string } }>('im.messages').all().at(-1)!
      expect(message.params.app_data).toContain('preset_replies')
    })
    return [...said.map(({ content }) => content), paid]
  }
  const whole = await outcome(journal)
  expect(whole.join()).toContain('The lantern hisses')
  for (let written = answered; written < journal.length; written++) {
    const texts = await outcome(journal.slice(0, written))
    // The answer that the player hadn't sent yet is not there.
    expect(texts, journal[written]).toEqual(whole.slice(0, texts.length - 1).concat(whole.slice(-1)))
  }
})

test('a question about a whole book keeps nobody waiting, also when the data file holds it', async () => {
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
