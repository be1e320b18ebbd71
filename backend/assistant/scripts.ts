import { randomUUID } from 'node:crypto'
import { ContentType, type MessagePayload, MessageType } from '../groups/MessagePayload'
import {
  type Limit,
  makeProduct,
  type ProductKind,
  reachLimit,
  secondsSince,
  type Workshop,
} from './makeProduct'
import { noticeVariables } from './noticeVariables'
import { Material, toLink } from './products/Product'
import type { Scene } from './Scene'
import { asLinks, describeTemplate, type Turn } from './stream/describeWork'
import type { Task } from './Tasks'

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

/** What the assistant does on simple words; README.md lists them. The first that fits is played. */
export function scriptsWith(workshop: Workshop): Script[] {
  const product = (words: RegExp, kind: ProductKind): Script => ({
    words,
    play(scene, topic) {
      const [, rest, turn] = topic!.match(/^(.*?)[.?!]*(?:(?:^|\s)(fail|limit|cut|slow))?$/i)!
      return makeProduct(scene, workshop, kind, rest!, turn?.toLowerCase() as Turn | undefined)
    },
  })

  return [
    {
      words: /^notice\s*(\w*)$/i,
      play(scene, key) {
        const known = noticeVariables(scene.question.asker)
        for (const name of key ? [key] : Object.keys(known)) {
          const { payload, ...variables } = known[name] ?? {}
          scene.notice(name, variables, payload ? { payload: payload as Record<string, unknown> } : {})
        }
      },
    },
    {
      words: /^limit (daily|monthly|credits)$/i,
      play: (scene, limit) => reachLimit(scene, limit!.toLowerCase() as Limit),
    },
    {
      words: /^limit (research|slides|design)$/i,
      play: (scene, kind) => scene.notice(`${kind!.toLowerCase()}_task_limit_reached`),
    },
    { words: /^tasks$/i, play: agreeOnTasks },
    { words: /^pending tasks$/i, play: listTasks },
    {
      words: /^(confirm|cancel)$/i,
      async play(scene, word) {
        // The app hides these: they only close the question that came before.
        const isYes = word!.toLowerCase() === 'confirm'
        scene.say({ assistant_action_type: isYes ? 41 : 42, content: word! })
        await scene.stream(
          isYes ? 'Good, I am starting with the first one.' : 'All right, I have crossed them out.',
        )
      },
    },
    {
      words: /^no permission$/i,
      play: (scene) => {
        scene.say({ assistant_action_type: 7, content: '', translation: { key: 'no_permission_message' } })
      },
    },
    { words: /^welcome$/i, play: (scene) => void scene.say(welcome) },
    {
      words: /^(?:filter|template)\b\s*(.*)$/i,
      play: (scene, name) => applyTemplate(scene, workshop, name || 'Golden hour'),
    },
    // What “Remix” writes.
    { words: /^golden hour$/i, play: (scene) => applyTemplate(scene, workshop, 'Golden hour') },
    { words: /^(photo|photos|file|song|clip)$/i, play: sendFiles },
    {
      words: /^share (news|report|slides|template)$/i,
      play: (scene, kind) => shareSomething(scene, workshop, kind!.toLowerCase()),
    },
    { words: /^game$/i, play: offerGame },
    {
      words: /^voice$/i,
      play(scene) {
        const uri = scene.address('/files/assistant/chime.webm')
        scene.say({ content: 'Listen to this.', voice: { uri, duration: 2.6, format: 'webm' } })
      },
    },
    {
      words: /^recall$/i,
      async play(scene) {
        const { id } = scene.say({ content: 'Forget that I said this.' })
        await scene.pause(2500)
        const { groupMessages, messaging } = scene.backend
        groupMessages.recall(scene.question.group, messaging.message(id)!)
      },
    },
    {
      words: /^rename (?:the group )?(?:to )?(.+)$/i,
      play(scene, name) {
        const { asker, group } = scene.question
        scene.backend.groups.update(group.id, { name: name! })
        const variables = { dto_user_id: asker.id, username: asker.username, new_name: name }
        scene.notice('group_renamed', variables)
      },
    },
    {
      words: /^your name is (.+)$/i,
      play(scene, nickname) {
        const { backend, question } = scene
        const group = backend.groups.byId(question.group.id)!
        backend.groupMessages.nameAssistant(group, { ...group.assistant, nickname: nickname! })
      },
    },
    product(wish('research|report'), 'research'),
    product(wish('slides|presentation|deck'), 'slides'),
    product(wish('video|film'), 'film'),
    product(wish('draw|paint|design|picture|image'), 'picture'),
    {
      words: /^(?:search|find|look up)\b(?: (?:for|out))?\s*(.*)$/i,
      play: (scene, topic) => search(scene, workshop, topic!),
    },
  ]
}

/** "Slides about trains" as well as "Could you make us some slides about trains"; finds the trains. */
function wish(things: string): RegExp {
  const politely = 'please|can you|could you|make|create|write|prepare|do|shoot|give|me|us|some|a|an|short'
  return new RegExp(
    `^(?:(?:${politely}) )*(?:${things})\\b(?: (?:on|about|into|of|for|me|us))*\\s*(.*)$`,
    'i',
  )
}

const welcome: MessagePayload = {
  content_type: ContentType.welcomeToZorvi,
  content: 'Welcome to Zorvi Group Chat!',
  translation: { key: 'welcome_to_zorvi' },
}

const agreed = [
  { title: 'Book the table', content: 'Saturday at 7 pm, for everybody who said yes', mode: 6 },
  { title: 'Make the invitation', content: 'One page with the address and the time', mode: 4 },
  { title: 'Collect the photos', content: 'A few slides for the evening', mode: 3 },
].map((task, i) => ({ id: randomUUID(), item_index: i + 1, ...task }))

async function agreeOnTasks(scene: Scene): Promise<void> {
  await scene.think()
  const content = JSON.stringify({ add_task_items: agreed.slice(0, 2), update_task_items: agreed.slice(2) })
  scene.say({ assistant_action_type: 3, content })
}

async function listTasks(scene: Scene): Promise<void> {
  await scene.think()
  const variables = { total: String(agreed.length), task_items: JSON.stringify(agreed) }
  scene.say({ assistant_action_type: 12, content: '', translation: { key: 'view_pending_tasks', variables } })
}

async function search(scene: Scene, { products }: Workshop, topic: string): Promise<void> {
  await scene.think(2200)
  const subject = topic.replace(/[.?!]+$/, '') || 'that'
  const title = subject.charAt(0).toUpperCase() + subject.slice(1)
  const found = new Material(products.make(randomUUID(), 'research', title), scene.address(''))
  const findings = found.findings.slice(0, 3).map((finding) => `- ${finding}`)
  await scene.stream(
    `Here is what I found about **${subject}**:\n\n${findings.join('\n')}\n\nThe sources are below. Shall I make a proper report of it? Just say *“research ${subject}”*.`,
    {
      assistant_action_type: 10,
      payload: {
        image_links: found.pictures.slice(0, 3).map(toLink),
        web_links: asLinks(found),
      },
    },
  )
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

async function applyTemplate(scene: Scene, workshop: Workshop, name: string): Promise<void> {
  const { group, asker } = scene.question
  const taskId = randomUUID()
  const start = scene.read(
    scene.say({ assistant_action_type: 18, content: '', task_id: taskId, payload: { template_name: name } }),
  )
  const origin = scene.address('')
  workshop.works.begin(taskId, group.id, describeTemplate(name, origin))
  const task = workshop.tasks.start({
    ...{ groupId: group.id, userId: asker.id, title: name, kind: 'template', mode: 4 },
    ...{ conversationId: taskId, startMessageId: start.id!, origin },
  })
  await finishTemplate(scene, workshop, task)
}

/** Delivers the picture when it is done. A restart begins here. */
export async function finishTemplate(scene: Scene, { tasks, works }: Workshop, task: Task): Promise<void> {
  await works.end(task.conversationId)
  tasks.end(task)
  const uri = `${task.origin}/files/assistant/mountains.webp`
  const result = { uri, thumbnail_uri: uri, width: 1200, height: 800, size: 10_806 }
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
}

function sendFiles(scene: Scene, kind?: string): void {
  const sound = { ...image(scene, 'chime.webm', 36_854), attachment_type: 2, duration_in_seconds: 3 }
  const film = { ...image(scene, 'film.mp4', 100_208), attachment_type: 101, duration_in_seconds: 3 }
  const attachments = {
    photo: [image(scene, 'lighthouse.webp')],
    photos: ['mountains.webp', 'city.webp', 'lighthouse.webp'].map((name) => image(scene, name)),
    file: [
      {
        ...image(scene, 'figures.pdf', 18_598),
        attachment_type: 3,
        file_name: 'Night trains, in figures.pdf',
      },
    ],
    song: [sound],
    clip: [film],
  }[kind!.toLowerCase()]!
  const isAlone = kind === 'photo'
  const content = isAlone ? '' : 'Here you are.'
  scene.say({ content_type: isAlone ? ContentType.file : ContentType.textAndFile, content, attachments })
}

function shareSomething(scene: Scene, { products, works }: Workshop, name: string): void {
  const id = randomUUID()
  const title = {
    news: 'More night trains from this summer',
    report: 'Night trains, compared',
    slides: 'Why we should take the night train',
    template: 'Golden hour',
  }[name]!
  const { cover, page, pictures } = new Material(
    products.make(id, name === 'slides' ? 'slides' : 'research', title),
    scene.address(''),
  )
  // Those to whom it is shown may read it.
  works.begin(id, scene.question.group.id, { events: [] })
  const payload = {
    shareUrl: page,
    shareUniqueId: id,
    shareSumary: 'The city puts more night trains on the rails, and the first ones run this summer.',
    imgs_url: pictures.map(toLink),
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

function offerGame(scene: Scene): void {
  const { asker, group } = scene.question
  const picture = scene.address('/files/assistant/lighthouse.webp')
  scene.say({
    message_type: 10,
    content: 'The Last Lighthouse',
    game_info: {
      game: {
        game_id: 'last-lighthouse',
        game_name: 'The Last Lighthouse',
        game_intro: 'A storm, an island, and one of you has hidden the key to the lamp.',
        game_icon: picture,
        game_share_image: picture,
        game_active_value: 128,
        game_is_teen_mode: false,
      },
      game_parent_group_id: group.imId,
      game_member_count: 1,
      game_status: 0,
      owner_user: { user_id: asker.id, user_name: asker.username },
      game_members_info: [{ user_id: asker.id, username: asker.username, avatar_url: asker.avatar_url }],
    },
  })
}
