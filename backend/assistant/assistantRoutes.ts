import type { Backend } from '../Backend'
import { origin } from '../files/upload'
import { assistantId, type Group } from '../groups/Groups'
import { type MessagePayload, MessageType } from '../groups/MessagePayload'
import { accountId } from '../messaging/credentials'
import { Answers } from './answers'
import { finishProduct, type Workshop } from './makeProduct'
import { productRoutes } from './productRoutes'
import { Products } from './products/Products'
import { Readers } from './products/Readers'
import { type Question, Scene } from './Scene'
import { finishTemplate, scriptsWith } from './scripts'
import { sharedProductRoutes } from './sharedProductRoutes'
import { streamRoutes } from './stream/streamRoutes'
import { Works } from './stream/Works'
import { Tasks } from './Tasks'
import { taskRoutes } from './taskRoutes'

/** The member who never sleeps: reads along, and answers by script when it is spoken to. */
export function assistantRoutes(backend: Backend): void {
  const { app, groups, groupMessages, messaging, store } = backend
  const closing = new AbortController()
  const workshop: Workshop = {
    tasks: new Tasks(store),
    products: new Products(store),
    works: new Works(store, closing.signal, backend.settings),
  }
  const scripts = scriptsWith(workshop)
  const answers = new Answers()
  /** Where each person reached the back end last: the addresses of its pictures begin with it. */
  const addresses = store.collection<string>('assistant.addresses')

  const readers = new Readers(backend, workshop.works)

  productRoutes(backend, workshop.products, readers)
  sharedProductRoutes(backend, workshop, readers)
  taskRoutes(backend, workshop.tasks)
  streamRoutes(backend, workshop.works)
  app.addHook('onRequest', async (request) => {
    const person = backend.personOf(request)
    if (person && addresses.get(person.id) !== origin(request)) addresses.put(person.id, origin(request))
  })
  app.addHook('preClose', async () => closing.abort())
  app.addHook('onReady', async () => tidyUp())

  messaging.onMessage((message) => {
    const group = groups.byIm(message.groupId)
    const payload = groupMessages.read(message)
    const askerId = accountId(message.from)
    if (!group || !isAsked(group, askerId, payload)) return
    const question = {
      group,
      asker: groupMessages.person(group, askerId),
      messageId: payload.id!,
      text: (payload.content ?? '').replace(/@\S+/g, '').trim(),
    }
    play(question, answer)
  })

  function play(question: Question, act: (scene: Scene) => Promise<void>): void {
    act(new Scene(backend, question, closing.signal, () => addresses.get(question.asker.id) ?? '')).catch(
      (error) => {
        if (!closing.signal.aborted) console.error('The assistant lost its thread:', error)
      },
    )
  }

  async function answer(scene: Scene): Promise<void> {
    const { text, asker } = scene.question
    for (const { words, play } of scripts) {
      const match = text.match(words)
      if (match) return play(scene, ...match.slice(1).map((captured) => captured ?? ''))
    }
    await scene.think()
    await scene.stream(answers.to(text, asker.usernick ?? asker.username))
  }

  /** What a restart has interrupted: answers are completed, and the work on tasks goes on. */
  function tidyUp(): void {
    const unfinished = store.collection<string>('assistant.unfinished')
    for (const [messageId, content] of unfinished.entries()) {
      groupMessages.edit(messageId, { content })
      unfinished.delete(messageId)
    }
    for (const task of workshop.tasks.all()) {
      const group = groups.byId(task.groupId)
      if (!group || !workshop.works.get(task.conversationId)) {
        workshop.tasks.end(task)
        continue
      }
      const asker = groupMessages.person(group, task.userId)
      const finish = task.kind === 'product' ? finishProduct : finishTemplate
      play({ group, asker, messageId: task.startMessageId, text: '' }, (scene) =>
        finish(scene, workshop, task),
      )
    }
  }
}

/** By a mention, by a reply to it, or by any word in a person's own group with it. */
function isAsked(group: Group, askerId: string, payload: MessagePayload): boolean {
  const { message_type: type, mention_users: mentions = [], parent } = payload
  if (askerId === assistantId || type === MessageType.system || type === MessageType.retweet) return false
  const isMentioned = mentions.some(({ id }) => id === assistantId) || parent?.sender_user?.id === assistantId
  return isMentioned || type === MessageType.atAssistant || group.type === 0
}
