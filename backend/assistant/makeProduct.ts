import { randomUUID } from 'node:crypto'
import type { Backend } from '../Backend'
import { ContentType, type MessagePayload } from '../groups/MessagePayload'
import type { Expectations } from './Expectations'
import { inBrief } from './inBrief'
import type { Phrase } from './languages/speech'
import { castIn } from './pictures/Cast'
import { thingsIn } from './pictures/things'
import { Material, type Product, toLink } from './products/Product'
import type { Products } from './products/Products'
import { tryAgain } from './Saying'
import type { OpenQuestion, Scene } from './Scene'
import { describeWork, type Turn } from './stream/describeWork'
import type { Works } from './stream/Works'
import type { Task, Tasks } from './Tasks'
import type { ProductKind } from './wishes'

/** Where the assistant keeps what it has in hand. */
export interface Workshop {
  tasks: Tasks
  products: Products
  works: Works
  expectations: Expectations
}

interface Recipe {
  mode: number
  taskType: string
  promise: Phrase
}

const recipes: Record<ProductKind, Recipe> = {
  research: { mode: 6, taskType: 'research', promise: 'promiseResearch' },
  slides: { mode: 3, taskType: 'slides', promise: 'promiseSlides' },
  picture: { mode: 4, taskType: 'design', promise: 'promisePicture' },
  film: { mode: 4, taskType: 'design', promise: 'promiseFilm' },
}

/** Takes what a product costs, and promises it; see `finishProduct` for the rest. */
export async function makeProduct(
  scene: Scene,
  workshop: Workshop,
  kind: ProductKind,
  topic: string,
  turn?: Turn,
): Promise<void> {
  const { tasks, products } = workshop
  const { mode, promise } = recipes[kind]
  const { group, asker, language } = scene.question
  const { credits, store } = scene.backend
  const name = inBrief(topic)
  const title = name.charAt(0).toUpperCase() + name.slice(1)
  const conversationId = randomUUID()
  workshop.expectations.expect(scene.question, [], title)
  await scene.think(undefined, { kind, topic: turn ? `${topic} (${turn})` : topic })
  const begun = store.together(() => {
    const isFree = turn === 'fail' || turn === 'limit'
    const shortage = isFree ? undefined : credits.spend(asker.id, { mode, title, conversationId })
    if (shortage) {
      reachLimit(scene, shortage.limit, {}, shortage.cost)
      return undefined
    }
    const cast = {
      ...castIn(topic, language, group.members.length),
      // "A birthday card with balloons, she likes dogs": what stands around the topic counts as well.
      things: thingsIn(`${topic} ${scene.question.text}`, language),
    }
    products.make(conversationId, kind, title, { language, cast })
    const task = tasks.start({
      ...scene.taskDetails(),
      ...{ kind: 'product', title, mode, conversationId, ...(turn && { turn }) },
    })
    return { task, promised: scene.stream(scene.words(promise)) }
  })
  if (!begun) return
  await begun.promised
  await finishProduct(scene, workshop, begun.task)
}

/** What people see of a task that begins. */
function announce(scene: Scene, { tasks, products, works }: Workshop, task: Task): Task {
  const { conversationId, groupId, mode, origin, title, turn, userId } = task
  return scene.backend.store.together(() => {
    const start = scene.read(
      scene.say({
        assistant_action_type: 9,
        content: JSON.stringify({ conversation_id: conversationId, mode, title }),
        payload: { title },
        executor_id: userId,
      }),
    )
    const material = new Material(products.get(conversationId)!, origin)
    works.begin(conversationId, groupId, describeWork(material, userId, turn))
    scene.notice('executing_task', { username: scene.question.asker.username }, { executor_id: userId })
    return tasks.announce(task, start.id!)
  })
}

/** What the group has in hand, or is about to have, ends without a result; what it has cost comes back. */
export function callOff(
  { credits, store }: Backend,
  { tasks, products, works }: Workshop,
  groupId: string,
): Task[] {
  const questions = store.collection<OpenQuestion>('assistant.questions')
  for (const [id, question] of questions.entries()) if (question.groupId === groupId) questions.delete(id)
  const begun = tasks.of(groupId)
  for (const task of begun) {
    tasks.end(task)
    works.stop(task.conversationId)
    products.forget(task.conversationId)
    credits.giveBack(task.userId, task.conversationId)
  }
  return begun
}

/** Somebody has asked for it, and is told. */
export async function stopTasks(scene: Scene, workshop: Workshop): Promise<void> {
  const stopped = callOff(scene.backend, workshop, scene.group.id)
  for (const task of stopped) {
    scene.say({
      assistant_action_type: 11,
      content: scene.words('stopped'),
      payload: { start_message_id: task.startMessageId },
      executor_id: task.userId,
    })
  }
  if (stopped.length > 0) return
  scene.say({ assistant_action_type: 42, content: 'cancel' })
  await scene.stream(scene.words('stopped'))
}

/** Announces what was promised, works on it for a while, and delivers it. A restart begins here. */
export async function finishProduct(scene: Scene, workshop: Workshop, promised: Task): Promise<void> {
  const { tasks, works } = workshop
  if (!tasks.isRunning(promised)) return
  const task = promised.startMessageId ? promised : announce(scene, workshop, promised)
  await works.end(task.conversationId)
  if (tasks.isRunning(task)) scene.backend.store.together(() => deliver(scene, workshop, task))
}

function deliver(scene: Scene, workshop: Workshop, task: Task): void {
  const { tasks, products } = workshop
  const { conversationId, startMessageId, turn } = task
  const { asker } = scene.question
  tasks.end(task)
  if (turn === 'fail') failTask(scene, workshop, task)
  else if (turn === 'limit') reachLimit(scene, 'credits', { start_message_id: startMessageId })
  else {
    const product = products.get(conversationId)!
    scene.say({
      ...productCard(product, task.origin, startMessageId),
      executor_id: asker.id,
      time: secondsSince(task),
    })
    const variables = { username: asker.username, task_type: recipes[product.kind].taskType }
    scene.notice('complete_task', variables, { executor_id: asker.id })
  }
}

/** Something has gone wrong. Whoever waits for an answer or a task is told so, and what it has cost comes back. */
export function giveUp(scene: Scene, workshop: Workshop): void {
  const { tasks } = workshop
  const { credits, store } = scene.backend
  const begun = tasks.all().filter(({ questionId }) => questionId === scene.question.messageId)
  store.together(() => {
    scene.apologise()
    for (const task of begun) {
      tasks.end(task)
      credits.giveBack(task.userId, task.conversationId)
      failTask(scene, workshop, task)
    }
  })
}

/** The message in which people see what was made for them. */
export function productCard(product: Product, origin: string, startMessageId?: string): MessagePayload {
  const { id, kind, title } = product
  const { cover, film, inside, page } = new Material(product, origin)
  const link = { research: page, slides: page, picture: cover.url, film: film.url }[kind]
  const still = kind === 'film' ? film.still : cover.url
  const size =
    kind === 'film' ? { width: 960, height: 540, duration: 6, ratio: '16:9' } : { width: 1200, height: 675 }
  return {
    assistant_action_type: 8,
    content_type: ContentType.file,
    content: JSON.stringify({
      conversation_id: id,
      mode: recipes[kind].mode,
      link_content: title,
      link_url: link,
      vtype: { research: 'file', slides: 'file', picture: 'image', film: 'video' }[kind],
      title,
      cover: still,
      dimensions: JSON.stringify({ ...size, first_frame: still, cover: still }),
    }),
    payload: { start_message_id: startMessageId, title, imgs_url: inside.map(toLink) },
  }
}

/** Tells them so. "Try again" makes it once more. */
export function failTask(
  scene: Scene,
  workshop: Workshop,
  task: Task,
  again = makeAgain(workshop, task),
): void {
  const { conversationId, mode, startMessageId, title, userId } = task
  scene.notice(
    'task_execution_failed',
    {},
    {
      assistant_action_type: 14,
      content: JSON.stringify({ conversation_id: conversationId, mode, title }),
      payload: { start_message_id: startMessageId, title },
      executor_id: userId,
      time: secondsSince(task),
    },
  )
  const expected = again ? [{ words: tryAgain, play: again }] : []
  workshop.expectations.expect(scene.question, expected, title, false)
}

function makeAgain(workshop: Workshop, { conversationId, title }: Task) {
  const kind = workshop.products.get(conversationId)?.kind
  return kind && ((next: Scene) => makeProduct(next, workshop, kind, title))
}

export type Limit = 'daily' | 'monthly' | 'credits'

/** Only the person who asked sees the sheet that offers more. */
export function reachLimit(
  scene: Scene,
  limit: Limit,
  payload: Record<string, unknown> = {},
  cost = 120,
): void {
  scene.say({
    assistant_action_type: 11,
    content: scene.words(limit),
    translation: { limit_type: limit, estimated_credits: String(cost) },
    executor_id: scene.question.asker.id,
    payload,
  })
}

export const secondsSince = (task: Task) => Math.max(1, Math.round((Date.now() - task.startedAt) / 1000))
