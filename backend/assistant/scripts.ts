import { randomUUID } from 'node:crypto'
import type { NoticeKey } from '../../src/model/message/isKnownMessage'
import type { Backend } from '../Backend'
import { roleIn } from '../groups/Groups'
import { ContentType, type MessagePayload, MessageType } from '../groups/MessagePayload'
import { inBrief } from './inBrief'
import { yes } from './languages/yes'
import {
  failTask,
  type Limit,
  makeProduct,
  reachLimit,
  secondsSince,
  stopTasks,
  type Workshop,
} from './makeProduct'
import { noticeVariables } from './noticeVariables'
import { developPhoto } from './pictures/developPhoto'
import { thingsIn } from './pictures/things'
import { Material, toLink } from './products/Product'
import { askQuiz } from './quiz'
import { stopping } from './Saying'
import type { Scene } from './Scene'
import { asLinks, describeTemplate, type Turn } from './stream/describeWork'
import type { Task } from './Tasks'
import type { Wish } from './wishes'

export interface Script {
  /** Tried on the question without the mention; what it captures goes to `play`. */
  words: RegExp
  play(scene: Scene, ...captured: string[]): Promise<void> | void
}

const image = (scene: Scene, name: string, size = 40_000) => ({
  attachment_url: scene.address(`/files/assistant/${name}`),
  attachment_thumbail_url: scene.address(`/files/assistant/${name}`),
  attachment_type: 1,
  file_name: name,
  size,
})

/** "Let’s play a" */
const asking =
  "(?:(?:please|(?:can|could) (?:you|we)|let[’']?s|(?:i|we) want(?: to)?|start|begin|play|do|make|give|ask|have|me|us|an?|some|another) )*"

/** What the assistant does on simple words; README.md lists them. The first that fits is played. */
export function scriptsWith(workshop: Workshop): Script[] {
  return [
    {
      words: /^notice\s*(\w*)$/i,
      play(scene, key) {
        const { asker } = scene.question
        const known: Partial<Record<NoticeKey, Record<string, unknown>>> = noticeVariables(asker)
        // Also one that the app doesn't know, if somebody asks for it.
        for (const name of (key ? [key] : Object.keys(known)) as NoticeKey[]) {
          const { payload, ...variables } = known[name] ?? {}
          scene.notice(name, variables, payload ? { payload: payload as Record<string, unknown> } : undefined)
        }
      },
    },
    {
      words: /^limit (daily|monthly|credits)$/i,
      play: (scene, limit) => reachLimit(scene, limit!.toLowerCase() as Limit),
    },
    {
      words: /^limit (research|slides|design)$/i,
      play: (scene, kind) =>
        scene.notice(`${kind!.toLowerCase() as 'research' | 'slides' | 'design'}_task_limit_reached`),
    },
    { words: /^tasks$/i, play: (scene) => agreeOnTasks(scene, workshop) },
    { words: askingForTasks, play: listTasks },
    { words: stopping, play: (scene) => stopTasks(scene, workshop) },
    { words: /^confirm$/i, play: (scene) => beginTasks(scene, workshop) },
    { words: /^no permission$/i, play: lackPermission },
    { words: /^welcome$/i, play: (scene) => void scene.say(welcome) },
    {
      words: /^(?:filter|template)(?: (golden hour))?$/i,
      play: (scene, name) => applyTemplate(scene, workshop, name || 'Golden hour'),
    },
    {
      words: new RegExp(`^${asking}(?:quiz|trivia)\\b(.*)$`, 'is'),
      play: (scene, topic) => askQuiz(scene, workshop, topic!),
    },
    // What “Remix” writes.
    { words: /^golden hour$/i, play: (scene) => applyTemplate(scene, workshop, 'Golden hour') },
    { words: /^(photo|photos|file|clip)$/i, play: sendFiles },
    {
      words: /^share (news|report|slides|template)$/i,
      play: (scene, kind) => shareSomething(scene, workshop, kind!.toLowerCase()),
    },
    {
      words: new RegExp(`^${asking}(?:story )?games?(?: please)?[.!?]*$`, 'i'),
      play(scene) {
        const { asker, group } = scene.question
        const shortage = scene.backend.offerGame(asker, group, scene.address(''))
        if (shortage) reachLimit(scene, shortage.limit, {}, shortage.cost)
      },
    },
    {
      words: /^recall$/i,
      async play(scene) {
        const { id } = scene.say({ content: 'Forget I said that.' })
        await scene.pause(2500)
        const { groupMessages, messageNotices, messaging } = scene.backend
        const message = messaging.message(id)!
        groupMessages.recall(scene.question.group, message)
        messageNotices.takeBack(message)
      },
    },
    {
      words: /^rename (?:the group )?(?:to )?(.{1,100})$/iu,
      play(scene, name) {
        const { asker, group } = scene.question
        if (!mayChange(scene)) return lackPermission(scene)
        scene.backend.groups.update(group.id, { name: name!, isUnnamed: false })
        const variables = { dto_user_id: asker.id, username: asker.username, new_name: name }
        scene.notice('group_renamed', variables)
      },
    },
    {
      words: /^your name is (.{1,100})$/iu,
      play(scene, nickname) {
        const { backend, question } = scene
        if (!mayChange(scene)) return lackPermission(scene)
        const group = backend.groups.byId(question.group.id)!
        backend.groupMessages.nameAssistant(group, { ...group.assistant, nickname: nickname! })
      },
    },
  ]
}

/** What people may not do by themselves, the assistant doesn't do for them. */
function mayChange({ backend, question }: Scene): boolean {
  const group = backend.groups.byId(question.group.id)
  return group !== undefined && roleIn(group, question.asker.id) !== 'viewer'
}

function lackPermission(scene: Scene): void {
  scene.say({ assistant_action_type: 7, content: '', translation: { key: 'no_permission_message' } })
}

/** Makes what somebody wishes for. At the end of its topic may stand how it goes, in brackets. */
export function fulfil(scene: Scene, workshop: Workshop, { kind, topic }: Wish): Promise<void> {
  const [, subject = topic, turn] = /^(.+?)\s*\((fail|limit|cut|slow)\)$/is.exec(topic) ?? []
  if (kind === 'search') return search(scene, workshop, subject)
  return makeProduct(scene, workshop, kind, subject, turn?.toLowerCase() as Turn | undefined)
}

/** "What are our open tasks?" */
const askingForTasks =
  /^(?:(?:please|show|list|what|which|are|there|any|me|us|all|my|our|the|open|pending) )*(?:tasks|to-?dos?|to-do list)(?: (?:please|now|left|are there|do we have))*[\s?!.]*$|^(?:tareas|tarefas|tâches|aufgaben|tugas|tugasan|gawain|công việc|タスク|할 ?일|任务|待办|งาน)[\s?？]*$/iu

const welcome: MessagePayload = {
  content_type: ContentType.welcomeToZorvi,
  content: 'Welcome to Zorvi Group Chat!',
  translation: { key: 'welcome_to_zorvi' },
}

const agreed = [
  { title: 'Find a table for Saturday', content: 'For everybody who said yes, at 7 PM', mode: 6 },
  { title: 'Make the invitation', content: 'One image with the time on it', mode: 4 },
  { title: 'Collect the best moments', content: 'A few slides for the evening', mode: 3 },
].map((task, i) => ({ id: randomUUID(), item_index: i + 1, ...task }))

async function agreeOnTasks(scene: Scene, workshop: Workshop): Promise<void> {
  await scene.think()
  const content = JSON.stringify({ add_task_items: agreed.slice(0, 2), update_task_items: agreed.slice(2) })
  scene.say({ assistant_action_type: 3, content })
  workshop.expectations.expect(scene.question, [{ words: yes, play: (next) => beginTasks(next, workshop) }])
}

async function listTasks(scene: Scene): Promise<void> {
  await scene.think()
  const variables = { total: String(agreed.length), task_items: JSON.stringify(agreed) }
  scene.say({ assistant_action_type: 12, content: '', translation: { key: 'view_pending_tasks', variables } })
}

function beginTasks(scene: Scene, workshop: Workshop): Promise<void> {
  // The app hides this: it only closes the question that came before.
  scene.say({ assistant_action_type: 41, content: 'confirm' })
  return makeProduct(scene, workshop, 'research', agreed[0]!.title)
}

async function search(scene: Scene, workshop: Workshop, topic: string): Promise<void> {
  const { language } = scene.question
  await scene.think(2200, { kind: 'search', topic })
  const found = new Material(
    workshop.products.make(randomUUID(), 'research', topic, {
      language,
      cast: { people: 0, things: thingsIn(topic, language) },
    }),
    scene.address(''),
  )
  const findings = found.findings.slice(0, 3).map((finding) => `- ${finding}`)
  await scene.stream(`${scene.words('foundAbout', { topic })}\n\n${findings.join('\n')}`, {
    assistant_action_type: 10,
    payload: {
      image_links: found.pictures.slice(0, 3).map(toLink),
      web_links: asLinks(found),
    },
  })
  await scene.stream(scene.words('offerResearch', { topic: inBrief(topic) }))
  const report = { words: yes, play: (next: Scene) => makeProduct(next, workshop, 'research', topic) }
  workshop.expectations.expect(scene.question, [report], topic)
}

const template = (scene: Scene, name: string) => {
  const uri = scene.address('/files/assistant/mountains.webp')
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
async function applyTemplate(scene: Scene, workshop: Workshop, name: string): Promise<void> {
  const taskId = randomUUID()
  const start = scene.read(
    scene.say({ assistant_action_type: 18, content: '', task_id: taskId, payload: { template_name: name } }),
  )
  const [photo = scene.address(sample)] = scene.question.photos
  workshop.works.begin(taskId, scene.group.id, describeTemplate(name, photo, scene.question.language))
  const task = workshop.tasks.start({
    ...scene.taskDetails(),
    ...{ kind: 'template', title: name, mode: 4, conversationId: taskId, startMessageId: start.id!, photo },
  })
  await finishTemplate(scene, workshop, task)
}

/** A photo that comes without a wish. */
export async function admire(scene: Scene, workshop: Workshop): Promise<void> {
  const { photos } = scene.question
  await scene.think()
  await scene.stream(scene.words('lovelyPhoto'))
  const improve = (next: Scene) => {
    next.question.photos = photos
    return applyTemplate(next, workshop, 'Golden hour')
  }
  workshop.expectations.expect(scene.question, [{ words: yes, play: improve }])
}

const sample = '/files/assistant/mountains.webp'
/** In bytes. While it is developed, it lies in the memory several times. */
const largestPhoto = 64_000_000

/** Delivers the picture when it is done. A restart begins here. */
export async function finishTemplate(scene: Scene, workshop: Workshop, task: Task): Promise<void> {
  const { tasks, works } = workshop
  const [result] = await Promise.all([develop(scene.backend, task), works.end(task.conversationId)])
  if (!tasks.isRunning(task)) return
  scene.backend.store.together(() => {
    tasks.end(task)
    if (!result) {
      failTask(scene, workshop, task, (next) => {
        next.question.photos = task.photo ? [task.photo] : []
        return applyTemplate(next, workshop, task.title)
      })
      return
    }
    scene.say({
      assistant_action_type: 19,
      content: '',
      task_id: task.conversationId,
      time: secondsSince(task),
      payload: {
        template_name: task.title,
        template_dict: template(scene, task.title),
        output_params: { generated_images: [{ result, status: 'success', prompt_index: 0 }] },
      },
    })
  })
}

/** Undefined for a photo that can't be read. */
async function develop({ app, files }: Backend, { origin, photo = origin + sample, title, userId }: Task) {
  const path = URL.canParse(photo) ? new URL(photo).pathname : ''
  if (path === sample) {
    const uri = origin + sample
    return { uri, thumbnail_uri: uri, width: 1200, height: 800, size: 10_806 }
  }
  const isPhoto = path.startsWith('/files/') && (files.byPath(path)?.size ?? 0) <= largestPhoto
  const original = isPhoto ? await app.inject(path) : undefined
  const made = original?.statusCode === 200 ? await developPhoto(original.rawPayload) : undefined
  if (!made) return undefined
  const { jpeg, width, height } = made
  const file = await files.add(jpeg, { name: `${title}.jpg`, type: 'image/jpeg', ownerId: userId })
  const thumbnail = files.get(file.thumbnailId ?? '') ?? file
  return {
    ...{ uri: origin + files.pathOf(file), thumbnail_uri: origin + files.pathOf(thumbnail) },
    ...{ width, height, size: file.size },
  }
}

function sendFiles(scene: Scene, kind?: string): void {
  const film = { ...image(scene, 'film.mp4', 100_208), attachment_type: 101, duration_in_seconds: 3 }
  const attachments = {
    photo: [image(scene, 'lighthouse.webp')],
    photos: ['mountains.webp', 'city.webp', 'lighthouse.webp'].map((name) => image(scene, name)),
    file: [
      {
        ...image(scene, 'figures.pdf', 18_598),
        attachment_type: 3,
        file_name: 'Night trains by the numbers.pdf',
      },
    ],
    clip: [film],
  }[kind!.toLowerCase()]!
  const isAlone = kind === 'photo'
  const content = isAlone ? '' : 'Here you go!'
  scene.say({ content_type: isAlone ? ContentType.file : ContentType.textAndFile, content, attachments })
}

function shareSomething(scene: Scene, { products, works }: Workshop, name: string): void {
  const id = randomUUID()
  const title = {
    news: 'More night trains starting this summer',
    report: 'Night trains, compared',
    slides: 'Why we should take the night train',
    template: 'Golden hour',
  }[name]!
  const { cover, inside, page } = new Material(
    products.make(id, name === 'slides' ? 'slides' : 'research', title),
    scene.address(''),
  )
  // Those to whom it is shown may read it.
  works.begin(id, scene.question.group.id, { events: [] })
  const payload = {
    shareUrl: page,
    shareUniqueId: id,
    shareSumary: 'The city is adding more night trains, and the first ones run this summer.',
    imgs_url: inside.map(toLink),
  }
  scene.say({
    message_type: MessageType.share,
    content_type: { news: 5, report: 6, slides: 7, template: 8 }[name]!,
    content: title,
    attachments: [{ attachment_url: cover.url, attachment_thumbail_url: cover.url, attachment_type: 1 }],
    payload:
      name === 'template'
        ? { template_name: 'Golden hour', template_dict: template(scene, 'Golden hour') }
        : payload,
    ...(name === 'template' && { notification_type: 'user_share_filters' }),
  })
}
