import { randomUUID } from 'node:crypto'
import type { Backend } from '../Backend'
import { ContentType, type MessagePayload } from '../groups/MessagePayload'
import { retryPattern } from './AssistantReply'
import type { ExpectedReplies } from './ExpectedReplies'
import type { PhraseKey } from './languages/translations'
import type { ProductKind } from './parseIntent'
import { findDrawableThings } from './pictures/drawableThings'
import { parseFigures } from './pictures/Figures'
import { type Product, ProductContent, toImageLink } from './products/Product'
import type { ProductStore } from './products/ProductStore'
import type { OpenQuestion, ReplyContext } from './ReplyContext'
import type { RunningTasks, Task } from './RunningTasks'
import { buildProductProgress, type SimulatedProblem } from './stream/buildProductProgress'
import type { ProgressStreams } from './stream/ProgressStreams'
import { truncateTopic } from './truncateTopic'

/** Where the assistant keeps what it has in hand. */
export interface AssistantState {
  tasks: RunningTasks
  products: ProductStore
  progressStreams: ProgressStreams
  expectedReplies: ExpectedReplies
}

interface ProductKindInfo {
  mode: number
  taskType: string
  startPhrase: PhraseKey
}

const productKindInfo: Record<ProductKind, ProductKindInfo> = {
  research: { mode: 6, taskType: 'research', startPhrase: 'promiseResearch' },
  slides: { mode: 3, taskType: 'slides', startPhrase: 'promiseSlides' },
  picture: { mode: 4, taskType: 'design', startPhrase: 'promisePicture' },
  film: { mode: 4, taskType: 'design', startPhrase: 'promiseFilm' },
}

/** Takes what a product costs, and promises it; see `finishProduct` for the rest. */
export async function makeProduct(
  scene: ReplyContext,
  workshop: AssistantState,
  kind: ProductKind,
  topic: string,
  turn?: SimulatedProblem,
): Promise<void> {
  const { tasks, products } = workshop
  const { mode, startPhrase } = productKindInfo[kind]
  const { group, asker, language } = scene.question
  const { credits, store } = scene.backend
  const name = truncateTopic(topic)
  const title = name.charAt(0).toUpperCase() + name.slice(1)
  const conversationId = randomUUID()
  workshop.expectedReplies.expect(scene.question, [], title)
  await scene.showThinking(undefined, { kind, topic: turn ? `${topic} (${turn})` : topic })
  const begun = store.transaction(() => {
    const isFree = turn === 'fail' || turn === 'limit'
    const shortage = isFree ? undefined : credits.spend(asker.id, { mode, title, conversationId })
    if (shortage) {
      postLimitReached(scene, shortage.limit, {}, shortage.cost)
      return undefined
    }
    const cast = {
      ...parseFigures(topic, language, group.members.length),
      // "A birthday card with balloons, she likes dogs": what stands around the topic counts as well.
      things: findDrawableThings(`${topic} ${scene.question.text}`, language),
    }
    products.create(conversationId, kind, title, { language, cast })
    const task = tasks.start({
      ...scene.taskDetails(),
      ...{ kind: 'product', title, mode, conversationId, ...(turn && { turn }) },
    })
    return { task, promised: scene.streamMessage(scene.translate(startPhrase)) }
  })
  if (!begun) return
  await begun.promised
  await finishProduct(scene, workshop, begun.task)
}

/** What people see of a task that begins. */
function announceTask(
  scene: ReplyContext,
  { tasks, products, progressStreams }: AssistantState,
  task: Task,
): Task {
  const { conversationId, groupId, mode, origin, title, turn, userId } = task
  return scene.backend.store.transaction(() => {
    const start = scene.readPayload(
      scene.postMessage({
        assistant_action_type: 9,
        content: JSON.stringify({ conversation_id: conversationId, mode, title }),
        payload: { title },
        executor_id: userId,
      }),
    )
    const material = new ProductContent(products.get(conversationId)!, origin)
    progressStreams.start(conversationId, groupId, buildProductProgress(material, userId, turn))
    scene.postNotice('executing_task', { username: scene.question.asker.username }, { executor_id: userId })
    return tasks.markAnnounced(task, start.id!)
  })
}

/** What the group has in hand, or is about to have, ends without a result; what it has cost comes back. */
export function cancelTasks(
  { credits, store }: Backend,
  { tasks, products, progressStreams }: AssistantState,
  groupId: string,
): Task[] {
  const questions = store.collection<OpenQuestion>('assistant.questions')
  for (const [id, question] of questions.entries()) if (question.groupId === groupId) questions.delete(id)
  const begun = tasks.inGroup(groupId)
  for (const task of begun) {
    tasks.end(task)
    progressStreams.stop(task.conversationId)
    products.remove(task.conversationId)
    credits.refund(task.userId, task.conversationId)
  }
  return begun
}

/** Somebody has asked for it, and is told. */
export async function handleStopCommand(scene: ReplyContext, workshop: AssistantState): Promise<void> {
  const stopped = cancelTasks(scene.backend, workshop, scene.group.id)
  for (const task of stopped) {
    scene.postMessage({
      assistant_action_type: 11,
      content: scene.translate('stopped'),
      payload: { start_message_id: task.startMessageId },
      executor_id: task.userId,
    })
  }
  if (stopped.length > 0) return
  scene.postMessage({ assistant_action_type: 42, content: 'cancel' })
  await scene.streamMessage(scene.translate('stopped'))
}

/** Announces what was promised, works on it for a while, and delivers it. A restart begins here. */
export async function finishProduct(
  scene: ReplyContext,
  workshop: AssistantState,
  promised: Task,
): Promise<void> {
  const { tasks, progressStreams } = workshop
  if (!tasks.isRunning(promised)) return
  const task = promised.startMessageId ? promised : announceTask(scene, workshop, promised)
  await progressStreams.waitUntilDone(task.conversationId)
  if (tasks.isRunning(task)) scene.backend.store.transaction(() => deliverProduct(scene, workshop, task))
}

function deliverProduct(scene: ReplyContext, workshop: AssistantState, task: Task): void {
  const { tasks, products } = workshop
  const { conversationId, startMessageId, turn } = task
  const { asker } = scene.question
  tasks.end(task)
  if (turn === 'fail') failTask(scene, workshop, task)
  else if (turn === 'limit') postLimitReached(scene, 'credits', { start_message_id: startMessageId })
  else {
    const product = products.get(conversationId)!
    scene.postMessage({
      ...productCard(product, task.origin, startMessageId),
      executor_id: asker.id,
      time: taskDuration(task),
    })
    const variables = { username: asker.username, task_type: productKindInfo[product.kind].taskType }
    scene.postNotice('complete_task', variables, { executor_id: asker.id })
  }
}

/** Something has gone wrong. Whoever waits for an answer or a task is told so, and what it has cost comes back. */
export function failAndRefund(scene: ReplyContext, workshop: AssistantState): void {
  const { tasks } = workshop
  const { credits, store } = scene.backend
  const begun = tasks.all().filter(({ questionId }) => questionId === scene.question.messageId)
  store.transaction(() => {
    scene.postFailure()
    for (const task of begun) {
      tasks.end(task)
      credits.refund(task.userId, task.conversationId)
      failTask(scene, workshop, task)
    }
  })
}

/** The message in which people see what was made for them. */
export function productCard(product: Product, origin: string, startMessageId?: string): MessagePayload {
  const { id, kind, title } = product
  const { coverImage, video, sectionImages, pageUrl } = new ProductContent(product, origin)
  const link = { research: pageUrl, slides: pageUrl, picture: coverImage.url, film: video.url }[kind]
  const still = kind === 'film' ? video.still : coverImage.url
  const size =
    kind === 'film' ? { width: 960, height: 540, duration: 6, ratio: '16:9' } : { width: 1200, height: 675 }
  return {
    assistant_action_type: 8,
    content_type: ContentType.file,
    content: JSON.stringify({
      conversation_id: id,
      mode: productKindInfo[kind].mode,
      link_content: title,
      link_url: link,
      vtype: { research: 'file', slides: 'file', picture: 'image', film: 'video' }[kind],
      title,
      cover: still,
      dimensions: JSON.stringify({ ...size, first_frame: still, cover: still }),
    }),
    payload: { start_message_id: startMessageId, title, imgs_url: sectionImages.map(toImageLink) },
  }
}

/** Tells them so. "Try again" makes it once more. */
export function failTask(
  scene: ReplyContext,
  workshop: AssistantState,
  task: Task,
  again = createRetry(workshop, task),
): void {
  const { conversationId, mode, startMessageId, title, userId } = task
  scene.postNotice(
    'task_execution_failed',
    {},
    {
      assistant_action_type: 14,
      content: JSON.stringify({ conversation_id: conversationId, mode, title }),
      payload: { start_message_id: startMessageId, title },
      executor_id: userId,
      time: taskDuration(task),
    },
  )
  const expected = again ? [{ pattern: retryPattern, run: again }] : []
  workshop.expectedReplies.expect(scene.question, expected, title, false)
}

function createRetry(workshop: AssistantState, { conversationId, title }: Task) {
  const kind = workshop.products.get(conversationId)?.kind
  return kind && ((next: ReplyContext) => makeProduct(next, workshop, kind, title))
}

export type PlanLimit = 'daily' | 'monthly' | 'credits'

/** Only the person who asked sees the sheet that offers more. */
export function postLimitReached(
  scene: ReplyContext,
  limit: PlanLimit,
  payload: Record<string, unknown> = {},
  cost = 120,
): void {
  scene.postMessage({
    assistant_action_type: 11,
    content: scene.translate(limit),
    translation: { limit_type: limit, estimated_credits: String(cost) },
    executor_id: scene.question.asker.id,
    payload,
  })
}

export const taskDuration = (task: Task) => Math.max(1, Math.round((Date.now() - task.startedAt) / 1000))
