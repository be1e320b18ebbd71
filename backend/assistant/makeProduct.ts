import { randomUUID } from 'node:crypto'
import type { GroupMessages } from '../groups/GroupMessages'
import type { Group } from '../groups/Groups'
import { ContentType } from '../groups/MessagePayload'
import { type Products, writeDeck, writeReport } from './Products'
import type { Scene } from './Scene'
import type { Task, Tasks } from './Tasks'

export type ProductKind = 'research' | 'slides' | 'picture' | 'film'

interface Recipe {
  mode: number
  taskType: string
  promise: string
  /** How long people wait for it. */
  time: number
  cover: string
}

const recipes: Record<ProductKind, Recipe> = {
  research: {
    mode: 6,
    taskType: 'research',
    promise: 'On it! I will read around, compare the sources and come back with a short report.',
    time: 14_000,
    cover: 'report.webp',
  },
  slides: {
    mode: 3,
    taskType: 'slides',
    promise: 'Nice, slides it is. I will sketch a story in five pages first and then make them look good.',
    time: 12_000,
    cover: 'slides.webp',
  },
  picture: {
    mode: 4,
    taskType: 'design',
    promise: 'I have a picture in mind already. One moment…',
    time: 7_000,
    cover: 'lighthouse.webp',
  },
  film: {
    mode: 4,
    taskType: 'design',
    promise: 'Lights, camera… I will need a few seconds for this one.',
    time: 9_000,
    cover: 'sunrise.webp',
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
  const { mode, taskType, promise, time, cover } = recipes[kind]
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

  const address = (name: string) => scene.address(`/files/assistant/${name}`)
  const picture = { url: address(cover), title, width: 1200, height: 800 }
  if (kind === 'research') {
    const others = ['mountains.webp', 'city.webp'].map((name) => ({ ...picture, url: address(name) }))
    products.reports.put(conversationId, writeReport(title, [picture, ...others]))
  }
  const link = {
    research: address(`product/${conversationId}`),
    slides: address(`product/${conversationId}`),
    picture: address(cover),
    film: address('film.mp4'),
  }[kind]
  if (kind === 'slides') {
    products.decks.put(conversationId, writeDeck(title))
    products.deckFiles.put(conversationId, { file_url: link, cover: picture.url, imgs_url: [picture] })
  }
  const size =
    kind === 'film' ? { width: 640, height: 360, duration: 3, ratio: '16:9' } : { width: 1200, height: 800 }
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
      cover: picture.url,
      dimensions: JSON.stringify({ ...size, first_frame: picture.url, cover: picture.url }),
    }),
    payload: { start_message_id: start.id, title, imgs_url: [picture] },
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
