import { randomUUID } from 'node:crypto'
import type { GroupMessages } from '../groups/GroupMessages'
import type { Group } from '../groups/Groups'
import { ContentType } from '../groups/MessagePayload'
import { Material, toLink } from './products/Product'
import type { Products } from './products/Products'
import type { Scene } from './Scene'
import type { Task, Tasks } from './Tasks'

export type ProductKind = 'research' | 'slides' | 'picture' | 'film'

interface Recipe {
  mode: number
  taskType: string
  promise: string
  /** How long people wait for it. */
  time: number
}

const recipes: Record<ProductKind, Recipe> = {
  research: {
    mode: 6,
    taskType: 'research',
    promise: 'On it! I will read around, compare the sources and come back with a short report.',
    time: 14_000,
  },
  slides: {
    mode: 3,
    taskType: 'slides',
    promise: 'Nice, slides it is. I will sketch a story in ten pages first and then make them look good.',
    time: 12_000,
  },
  picture: {
    mode: 4,
    taskType: 'design',
    promise: 'I have a picture in mind already. One moment…',
    time: 7_000,
  },
  film: {
    mode: 4,
    taskType: 'design',
    promise: 'Lights, camera… I will need a few seconds for this one.',
    time: 9_000,
  },
}

/** Announces a product, works on it for a while, and delivers it; or says that it went wrong. */
export async function makeProduct(
  scene: Scene,
  tasks: Tasks,
  products: Products,
  kind: ProductKind,
  topic: string,
  outcome: 'done' | 'failed' | 'limit' = 'done',
): Promise<void> {
  const { mode, taskType, promise, time } = recipes[kind]
  const { group, asker } = scene.question
  const title = topic.charAt(0).toUpperCase() + topic.slice(1) || 'Something beautiful'
  await scene.think()
  await scene.stream(promise)

  const conversationId = randomUUID()
  const start = scene.read(
    scene.say({
      assistant_action_type: 9,
      content: JSON.stringify({ conversation_id: conversationId, mode, title }),
      payload: { title },
      executor_id: asker.id,
    }),
  )
  const details = { groupId: group.id, userId: asker.id, title, mode, conversationId }
  const task = tasks.start({ ...details, kind: 'product', startMessageId: start.id! })
  scene.notice('executing_task', { username: asker.username })
  await scene.pause(time)
  tasks.end(task)

  if (outcome === 'failed') return failProduct(scene.backend.groupMessages, group, task)
  if (outcome === 'limit') return reachLimit(scene, 'credits', { start_message_id: start.id })

  const { cover, film, pictures } = new Material(
    products.make(conversationId, kind, title),
    scene.address(''),
  )
  const page = scene.address(`/files/assistant/product/${conversationId}`)
  const link = { research: page, slides: page, picture: cover.url, film: film.url }[kind]
  const still = kind === 'film' ? film.still : cover.url
  const size =
    kind === 'film' ? { width: 960, height: 540, duration: 6, ratio: '16:9' } : { width: 1200, height: 675 }
  scene.say({
    assistant_action_type: 8,
    content_type: ContentType.file,
    content: JSON.stringify({
      conversation_id: conversationId,
      mode,
      link_content: title,
      link_url: link,
      vtype: { research: 'file', slides: 'file', picture: 'image', film: 'video' }[kind],
      title,
      cover: still,
      dimensions: JSON.stringify({ ...size, first_frame: still, cover: still }),
    }),
    payload: { start_message_id: start.id, title, imgs_url: pictures.map(toLink) },
    executor_id: asker.id,
    time: secondsSince(task),
  })
  scene.notice('complete_task', { username: asker.username, task_type: taskType })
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

const limitTexts: Record<Limit, string> = {
  daily:
    'You have used everything that today’s plan gives. It starts afresh tomorrow, or right now with a larger plan.',
  monthly: 'That was the last one of this month. A larger plan lets us go on today.',
  credits: 'This one needs more credits than you have left.',
}

/** Only the person who asked sees the sheet that offers more. */
export function reachLimit(scene: Scene, limit: Limit, payload: Record<string, unknown> = {}): void {
  scene.say({
    assistant_action_type: 11,
    content: limitTexts[limit],
    translation: { limit_type: limit, estimated_credits: '120' },
    executor_id: scene.question.asker.id,
    payload,
  })
}

const secondsSince = (task: Task) => Math.max(1, Math.round((Date.now() - task.startedAt) / 1000))
