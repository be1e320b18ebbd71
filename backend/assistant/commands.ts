import { randomUUID } from 'node:crypto'
import type { NoticeKey } from '../../src/model/message/isSupportedMessage'
import type { Backend } from '../Backend'
import { roleIn } from '../groups/Groups'
import { ContentType, type MessagePayload, MessageType } from '../groups/MessagePayload'
import { stopPattern } from './AssistantReply'
import { yes } from './languages/yesNo'
import {
  type AssistantState,
  failTask,
  handleStopCommand,
  makeProduct,
  type PlanLimit,
  postLimitReached,
  taskDuration,
} from './makeProduct'
import type { Intent } from './parseIntent'
import { applyGoldenHour } from './pictures/applyGoldenHour'
import { findDrawableThings } from './pictures/drawableThings'
import { ProductContent, toImageLink } from './products/Product'
import type { ReplyContext } from './ReplyContext'
import type { Task } from './RunningTasks'
import { sampleNoticeVariables } from './sampleNoticeVariables'
import { startQuiz } from './startQuiz'
import { buildTemplateProgress, type SimulatedProblem, sourceLinks } from './stream/buildProductProgress'
import { truncateTopic } from './truncateTopic'

export interface Command {
  /** Tried on the question without the mention; what it captures goes to `play`. */
  pattern: RegExp
  run(scene: ReplyContext, ...captured: string[]): Promise<void> | void
}

const imageAttachment = (scene: ReplyContext, name: string, size = 40_000) => ({
  attachment_url: scene.absoluteUrl(`/files/assistant/${name}`),
  attachment_thumbail_url: scene.absoluteUrl(`/files/assistant/${name}`),
  attachment_type: 1,
  file_name: name,
  size,
})

/** "Let’s play a" */
const politeOpeners =
  "(?:(?:please|(?:can|could) (?:you|we)|let[’']?s|(?:i|we) want(?: to)?|start|begin|play|do|make|give|ask|have|me|us|an?|some|another) )*"

/** What the assistant does on simple words; README.md lists them. The first that fits is played. */
export function createCommands(workshop: AssistantState): Command[] {
  return [
    {
      pattern: /^notice\s*(\w*)$/i,
      run(scene, key) {
        const { asker } = scene.question
        const known: Partial<Record<NoticeKey, Record<string, unknown>>> = sampleNoticeVariables(asker)
        // Also one that the app doesn't know, if somebody asks for it.
        for (const name of (key ? [key] : Object.keys(known)) as NoticeKey[]) {
          const { payload, ...variables } = known[name] ?? {}
          scene.postNotice(
            name,
            variables,
            payload ? { payload: payload as Record<string, unknown> } : undefined,
          )
        }
      },
    },
    {
      pattern: /^limit (daily|monthly|credits)$/i,
      run: (scene, limit) => postLimitReached(scene, limit!.toLowerCase() as PlanLimit),
    },
    {
      pattern: /^limit (research|slides|design)$/i,
      run: (scene, kind) =>
        scene.postNotice(`${kind!.toLowerCase() as 'research' | 'slides' | 'design'}_task_limit_reached`),
    },
    { pattern: /^tasks$/i, run: (scene) => proposeTasks(scene, workshop) },
    { pattern: listTasksPattern, run: listTasks },
    { pattern: stopPattern, run: (scene) => handleStopCommand(scene, workshop) },
    { pattern: /^confirm$/i, run: (scene) => startTasks(scene, workshop) },
    { pattern: /^no permission$/i, run: postNoPermission },
    { pattern: /^welcome$/i, run: (scene) => void scene.postMessage(welcomeMessage) },
    {
      pattern: /^(?:filter|template)(?: (golden hour))?$/i,
      run: (scene, name) => applyTemplate(scene, workshop, name || 'Golden hour'),
    },
    {
      pattern: new RegExp(`^${politeOpeners}(?:quiz|trivia)\\b(.*)$`, 'is'),
      run: (scene, topic) => startQuiz(scene, workshop, topic!),
    },
    // What “Remix” writes.
    { pattern: /^golden hour$/i, run: (scene) => applyTemplate(scene, workshop, 'Golden hour') },
    { pattern: /^(photo|photos|file|clip)$/i, run: sendSampleFiles },
    {
      pattern: /^share (news|report|slides|template)$/i,
      run: (scene, kind) => shareSample(scene, workshop, kind!.toLowerCase()),
    },
    {
      pattern: new RegExp(`^${politeOpeners}(?:story )?games?(?: please)?[.!?]*$`, 'i'),
      run(scene) {
        const { asker, group } = scene.question
        const shortage = scene.backend.startGame(asker, group, scene.absoluteUrl(''))
        if (shortage) postLimitReached(scene, shortage.limit, {}, shortage.cost)
      },
    },
    {
      pattern: /^recall$/i,
      async run(scene) {
        const { id } = scene.postMessage({ content: 'Forget I said that.' })
        await scene.delay(2500)
        const { groupMessages, messageNotifications, messaging } = scene.backend
        const message = messaging.message(id)!
        groupMessages.recall(scene.question.group, message)
        messageNotifications.recall(message)
      },
    },
    {
      pattern: /^rename (?:the group )?(?:to )?(.{1,100})$/iu,
      run(scene, name) {
        const { asker, group } = scene.question
        if (!canEditGroup(scene)) return postNoPermission(scene)
        scene.backend.groups.update(group.id, { name: name!, isUnnamed: false })
        const variables = { dto_user_id: asker.id, username: asker.username, new_name: name }
        scene.postNotice('group_renamed', variables)
      },
    },
    {
      pattern: /^your name is (.{1,100})$/iu,
      run(scene, nickname) {
        const { backend, question } = scene
        if (!canEditGroup(scene)) return postNoPermission(scene)
        const group = backend.groups.byId(question.group.id)!
        backend.groupMessages.renameAssistant(group, { ...group.assistant, nickname: nickname! })
      },
    },
  ]
}

/** What people may not do by themselves, the assistant doesn't do for them. */
function canEditGroup({ backend, question }: ReplyContext): boolean {
  const group = backend.groups.byId(question.group.id)
  return group !== undefined && roleIn(group, question.asker.id) !== 'viewer'
}

function postNoPermission(scene: ReplyContext): void {
  scene.postMessage({ assistant_action_type: 7, content: '', translation: { key: 'no_permission_message' } })
}

/** Makes what somebody wishes for. At the end of its topic may stand how it goes, in brackets. */
export function fulfillIntent(
  scene: ReplyContext,
  workshop: AssistantState,
  { kind, topic }: Intent,
): Promise<void> {
  const [, subject = topic, turn] = /^(.+?)\s*\((fail|limit|cut|slow)\)$/is.exec(topic) ?? []
  if (kind === 'search') return searchTopic(scene, workshop, subject)
  return makeProduct(scene, workshop, kind, subject, turn?.toLowerCase() as SimulatedProblem | undefined)
}

/** "What are our open tasks?" */
const listTasksPattern =
  /^(?:(?:please|show|list|what|which|are|there|any|me|us|all|my|our|the|open|pending) )*(?:tasks|to-?dos?|to-do list)(?: (?:please|now|left|are there|do we have))*[\s?!.]*$|^(?:tareas|tarefas|tâches|aufgaben|tugas|tugasan|gawain|công việc|タスク|할 ?일|任务|待办|งาน)[\s?？]*$/iu

const welcomeMessage: MessagePayload = {
  content_type: ContentType.welcomeToZorvi,
  content: 'Welcome to Zorvi Group Chat!',
  translation: { key: 'welcome_to_zorvi' },
}

const demoTasks = [
  { title: 'Find a table for Saturday', content: 'For everybody who said yes, at 7 PM', mode: 6 },
  { title: 'Make the invitation', content: 'One image with the time on it', mode: 4 },
  { title: 'Collect the best moments', content: 'A few slides for the evening', mode: 3 },
].map((task, i) => ({ id: randomUUID(), item_index: i + 1, ...task }))

async function proposeTasks(scene: ReplyContext, workshop: AssistantState): Promise<void> {
  await scene.showThinking()
  const content = JSON.stringify({
    add_task_items: demoTasks.slice(0, 2),
    update_task_items: demoTasks.slice(2),
  })
  scene.postMessage({ assistant_action_type: 3, content })
  workshop.expectedReplies.expect(scene.question, [
    { pattern: yes, run: (next) => startTasks(next, workshop) },
  ])
}

async function listTasks(scene: ReplyContext): Promise<void> {
  await scene.showThinking()
  const variables = { total: String(demoTasks.length), task_items: JSON.stringify(demoTasks) }
  scene.postMessage({
    assistant_action_type: 12,
    content: '',
    translation: { key: 'view_pending_tasks', variables },
  })
}

function startTasks(scene: ReplyContext, workshop: AssistantState): Promise<void> {
  // The app hides this: it only closes the question that came before.
  scene.postMessage({ assistant_action_type: 41, content: 'confirm' })
  return makeProduct(scene, workshop, 'research', demoTasks[0]!.title)
}

async function searchTopic(scene: ReplyContext, workshop: AssistantState, topic: string): Promise<void> {
  const { language } = scene.question
  await scene.showThinking(2200, { kind: 'search', topic })
  const found = new ProductContent(
    workshop.products.create(randomUUID(), 'research', topic, {
      language,
      cast: { people: 0, things: findDrawableThings(topic, language) },
    }),
    scene.absoluteUrl(''),
  )
  const findings = found.findings.slice(0, 3).map((finding) => `- ${finding}`)
  await scene.streamMessage(`${scene.translate('foundAbout', { topic })}\n\n${findings.join('\n')}`, {
    assistant_action_type: 10,
    payload: {
      image_links: found.allImages.slice(0, 3).map(toImageLink),
      web_links: sourceLinks(found),
    },
  })
  await scene.streamMessage(scene.translate('offerResearch', { topic: truncateTopic(topic) }))
  const report = { pattern: yes, run: (next: ReplyContext) => makeProduct(next, workshop, 'research', topic) }
  workshop.expectedReplies.expect(scene.question, [report], topic)
}

const buildTemplate = (scene: ReplyContext, name: string) => {
  const uri = scene.absoluteUrl('/files/assistant/mountains.webp')
  return {
    id: 'golden-hour',
    code: 'golden-hour',
    name,
    workflow_code: 'generate_image',
    image_params: { references: [{ uri, thumbnail_uri: uri, required: 'True' }] },
    output: { data: [{ type: 'image', uri, thumbnail_uri: uri }] },
  }
}

/** Of the photo that came with the question; without one it shows what it can do. */
async function applyTemplate(scene: ReplyContext, workshop: AssistantState, name: string): Promise<void> {
  const taskId = randomUUID()
  const start = scene.readPayload(
    scene.postMessage({
      assistant_action_type: 18,
      content: '',
      task_id: taskId,
      payload: { template_name: name },
    }),
  )
  const [photo = scene.absoluteUrl(samplePhotoPath)] = scene.question.photos
  workshop.progressStreams.start(
    taskId,
    scene.group.id,
    buildTemplateProgress(name, photo, scene.question.language),
  )
  const task = workshop.tasks.start({
    ...scene.taskDetails(),
    ...{ kind: 'template', title: name, mode: 4, conversationId: taskId, startMessageId: start.id!, photo },
  })
  await finishTemplate(scene, workshop, task)
}

/** A photo that comes without a wish. */
export async function commentOnPhoto(scene: ReplyContext, workshop: AssistantState): Promise<void> {
  const { photos } = scene.question
  await scene.showThinking()
  await scene.streamMessage(scene.translate('lovelyPhoto'))
  const improve = (next: ReplyContext) => {
    next.question.photos = photos
    return applyTemplate(next, workshop, 'Golden hour')
  }
  workshop.expectedReplies.expect(scene.question, [{ pattern: yes, run: improve }])
}

const samplePhotoPath = '/files/assistant/mountains.webp'
/** In bytes. While it is developed, it lies in the memory several times. */
const maxPhotoSize = 64_000_000

/** Delivers the picture when it is done. A restart begins here. */
export async function finishTemplate(
  scene: ReplyContext,
  workshop: AssistantState,
  task: Task,
): Promise<void> {
  const { tasks, progressStreams } = workshop
  const [result] = await Promise.all([
    createFilteredPhoto(scene.backend, task),
    progressStreams.waitUntilDone(task.conversationId),
  ])
  if (!tasks.isRunning(task)) return
  scene.backend.store.transaction(() => {
    tasks.end(task)
    if (!result) {
      failTask(scene, workshop, task, (next) => {
        next.question.photos = task.photo ? [task.photo] : []
        return applyTemplate(next, workshop, task.title)
      })
      return
    }
    scene.postMessage({
      assistant_action_type: 19,
      content: '',
      task_id: task.conversationId,
      time: taskDuration(task),
      payload: {
        template_name: task.title,
        template_dict: buildTemplate(scene, task.title),
        output_params: { generated_images: [{ result, status: 'success', prompt_index: 0 }] },
      },
    })
  })
}

/** Undefined for a photo that can't be read. */
async function createFilteredPhoto(
  { app, files }: Backend,
  { origin, photo = origin + samplePhotoPath, title, userId }: Task,
) {
  const path = URL.canParse(photo) ? new URL(photo).pathname : ''
  if (path === samplePhotoPath) {
    const uri = origin + samplePhotoPath
    return { uri, thumbnail_uri: uri, width: 1200, height: 800, size: 10_806 }
  }
  const isPhoto = path.startsWith('/files/') && (files.byPath(path)?.size ?? 0) <= maxPhotoSize
  const original = isPhoto ? await app.inject(path) : undefined
  const made = original?.statusCode === 200 ? await applyGoldenHour(original.rawPayload) : undefined
  if (!made) return undefined
  const { jpeg, width, height } = made
  const file = await files.add(jpeg, { name: `${title}.jpg`, type: 'image/jpeg', ownerId: userId })
  const thumbnail = files.get(file.thumbnailId ?? '') ?? file
  return {
    ...{ uri: origin + files.pathOf(file), thumbnail_uri: origin + files.pathOf(thumbnail) },
    ...{ width, height, size: file.size },
  }
}

function sendSampleFiles(scene: ReplyContext, kind?: string): void {
  const film = {
    ...imageAttachment(scene, 'film.mp4', 100_208),
    attachment_type: 101,
    duration_in_seconds: 3,
  }
  const attachments = {
    photo: [imageAttachment(scene, 'lighthouse.webp')],
    photos: ['mountains.webp', 'city.webp', 'lighthouse.webp'].map((name) => imageAttachment(scene, name)),
    file: [
      {
        ...imageAttachment(scene, 'figures.pdf', 18_598),
        attachment_type: 3,
        file_name: 'Night trains by the numbers.pdf',
      },
    ],
    clip: [film],
  }[kind!.toLowerCase()]!
  const isAlone = kind === 'photo'
  const content = isAlone ? '' : 'Here you go!'
  scene.postMessage({
    content_type: isAlone ? ContentType.file : ContentType.textAndFile,
    content,
    attachments,
  })
}

function shareSample(scene: ReplyContext, { products, progressStreams }: AssistantState, name: string): void {
  const id = randomUUID()
  const title = {
    news: 'More night trains starting this summer',
    report: 'Night trains, compared',
    slides: 'Why we should take the night train',
    template: 'Golden hour',
  }[name]!
  const { coverImage, sectionImages, pageUrl } = new ProductContent(
    products.create(id, name === 'slides' ? 'slides' : 'research', title),
    scene.absoluteUrl(''),
  )
  // Those to whom it is shown may read it.
  progressStreams.start(id, scene.question.group.id, { events: [] })
  const payload = {
    shareUrl: pageUrl,
    shareUniqueId: id,
    shareSumary: 'The city is adding more night trains, and the first ones run this summer.',
    imgs_url: sectionImages.map(toImageLink),
  }
  scene.postMessage({
    message_type: MessageType.share,
    content_type: { news: 5, report: 6, slides: 7, template: 8 }[name]!,
    content: title,
    attachments: [
      { attachment_url: coverImage.url, attachment_thumbail_url: coverImage.url, attachment_type: 1 },
    ],
    payload:
      name === 'template'
        ? { template_name: 'Golden hour', template_dict: buildTemplate(scene, 'Golden hour') }
        : payload,
    ...(name === 'template' && { notification_type: 'user_share_filters' }),
  })
}
