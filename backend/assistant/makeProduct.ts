import { randomUUID } from 'node:crypto'
import type { GroupMessages } from '../groups/GroupMessages'
import type { Group } from '../groups/Groups'
import { ContentType, type MessagePayload } from '../groups/MessagePayload'
import type { Expectations } from './Expectations'
import type { Phrase } from './languages/speech'
import { castIn } from './pictures/Cast'
import { thingsIn } from './pictures/things'
import { Material, type Product, toLink } from './products/Product'
import type { Products } from './products/Products'
import type { Scene } from './Scene'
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

/** Announces a product, works on it for a while, and delivers it; or says that it went wrong. */
export async function makeProduct(
  scene: Scene,
  workshop: Workshop,
  kind: ProductKind,
  topic: string,
  turn?: Turn,
): Promise<void> {
  const { tasks, products, works } = workshop
  const { mode, promise } = recipes[kind]
  const { group, asker, language } = scene.question
  const title = titleOf(topic)
  const conversationId = randomUUID()
  await scene.think()
  if (turn !== 'fail' && turn !== 'limit') {
    const shortage = scene.backend.credits.spend(asker.id, { mode, title, conversationId })
    if (shortage) return reachLimit(scene, shortage.limit, {}, shortage.cost)
  }
  await scene.stream(scene.words(promise))

  const start = scene.read(
    scene.say({
      assistant_action_type: 9,
      content: JSON.stringify({ conversation_id: conversationId, mode, title }),
      payload: { title },
      executor_id: asker.id,
    }),
  )
  const origin = scene.address('')
  const cast = {
    ...castIn(topic, language, group.members.length),
    // "A birthday card with balloons, she likes dogs": what stands around the topic counts as well.
    things: thingsIn(`${topic} ${scene.question.text}`, language),
  }
  const material = new Material(products.make(conversationId, kind, title, { language, cast }), origin)
  works.begin(conversationId, group.id, describeWork(material, asker.id, turn))
  const details = { groupId: group.id, userId: asker.id, title, mode, conversationId, origin, language }
  const task = tasks.start({ ...details, kind: 'product', startMessageId: start.id!, ...(turn && { turn }) })
  scene.notice('executing_task', { username: asker.username })
  await finishProduct(scene, workshop, task)
}

const longestTitle = 80

/** Of a long request the beginning, up to a whole word. */
function titleOf(topic: string): string {
  const [line = ''] = topic.split('\n')
  const letters = [...line]
  const title =
    letters.length > longestTitle
      ? `${letters
          .slice(0, longestTitle)
          .join('')
          .replace(/\s+\S*$/, '')}…`
      : line
  return title.charAt(0).toUpperCase() + title.slice(1)
}

/** What the group has in hand ends here, without a result; what it has cost comes back. */
export function stopTasks(scene: Scene, { tasks, works }: Workshop): void {
  for (const task of tasks.of(scene.group.id)) {
    tasks.end(task)
    works.stop(task.conversationId)
    scene.backend.credits.giveBack(task.userId, task.conversationId)
    scene.say({
      assistant_action_type: 11,
      content: scene.words('stopped'),
      payload: { start_message_id: task.startMessageId },
      executor_id: task.userId,
    })
  }
}

/** Delivers what is being worked on when it is done. A restart begins here. */
export async function finishProduct(
  scene: Scene,
  { tasks, products, works }: Workshop,
  task: Task,
): Promise<void> {
  const { conversationId, startMessageId, turn } = task
  const { asker, group } = scene.question
  await works.end(conversationId)
  if (!tasks.isRunning(task)) return
  tasks.end(task)

  if (turn === 'fail') return failProduct(scene.backend.groupMessages, group, task)
  if (turn === 'limit') return reachLimit(scene, 'credits', { start_message_id: startMessageId })

  const product = products.get(conversationId)!
  scene.say({
    ...productCard(product, task.origin, startMessageId),
    executor_id: asker.id,
    time: secondsSince(task),
  })
  scene.notice('complete_task', { username: asker.username, task_type: recipes[product.kind].taskType })
}

/** The message in which people see what was made for them. */
export function productCard(product: Product, origin: string, startMessageId?: string): MessagePayload {
  const { id, kind, title } = product
  const { cover, film, page, pictures } = new Material(product, origin)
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
    payload: { start_message_id: startMessageId, title, imgs_url: pictures.map(toLink) },
  }
}

export function failProduct(groupMessages: GroupMessages, group: Group, task: Task): void {
  groupMessages.notice(
    group,
    'task_execution_failed',
    {},
    {
      assistant_action_type: 14,
      content: JSON.stringify({ conversation_id: task.conversationId, mode: task.mode, title: task.title }),
      payload: { start_message_id: task.startMessageId, title: task.title },
      executor_id: task.userId,
      time: secondsSince(task),
    },
  )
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
