import { randomUUID } from 'node:crypto'
import { parseJsonObject } from '../../src/core/json/Codec'
import type { Backend } from '../Backend'
import { assistantId, type Group } from '../groups/Groups'
import { ContentType, type MessagePayload, MessageType } from '../groups/MessagePayload'
import { accountIdFromIm } from '../messaging/imUserId'
import { CannedAnswers } from './CannedAnswers'
import { commentOnPhoto, createCommands, finishTemplate, fulfillIntent } from './commands'
import { ExpectedReplies } from './ExpectedReplies'
import { stripGreeting } from './languages/detectSmallTalk'
import { detectLanguage, type Language, parseLanguageCode } from './languages/translations'
import { type AssistantState, cancelTasks, failAndRefund, finishProduct } from './makeProduct'
import { parseIntent } from './parseIntent'
import { productRoutes } from './productRoutes'
import { ProductAccess } from './products/ProductAccess'
import { ProductStore } from './products/ProductStore'
import { quickAnswer } from './quickAnswer'
import {
  type OpenQuestion,
  type Question,
  QuestionCanceled,
  ReplyContext,
  streamingFinished,
} from './ReplyContext'
import { RunningTasks } from './RunningTasks'
import { couldBeAnswer, resolveIntent, resolveReferredTopic } from './resolveIntent'
import { sendReply } from './sendReply'
import { sharedProductRoutes } from './sharedProductRoutes'
import { ProgressStreams } from './stream/ProgressStreams'
import { streamRoutes } from './stream/streamRoutes'
import { stripAssistantName } from './stripAssistantName'
import { taskRoutes } from './taskRoutes'

/** Looking for the wish, or for what it is about, in a longer text would keep everybody waiting. */
const maxTextLength = 2000
const truncateText = (text: string) => text.slice(0, maxTextLength)

/** The member who never sleeps: reads along, and answers by script when it is spoken to. */
export function assistantRoutes(backend: Backend): void {
  const { app, groups, groupMessages, messaging, store } = backend
  const closing = new AbortController()
  const workshop: AssistantState = {
    tasks: new RunningTasks(store),
    products: new ProductStore(store),
    progressStreams: new ProgressStreams(store, closing.signal, backend.settings),
    expectedReplies: new ExpectedReplies(),
  }
  const scripts = createCommands(workshop)
  const answers = new CannedAnswers()
  /** Where each person reached the back end last: the addresses of its pictures begin with it. */
  const addresses = store.collection<string>('assistant.addresses')
  /** Of their apps. */
  const languages = new Map<string, Language>()
  /** By group, the one in which somebody has spoken to it last: "ja" doesn't tell. */
  const spoken = new Map<string, Language>()

  const readers = new ProductAccess(backend, workshop.progressStreams)

  productRoutes(backend, workshop.products, readers)
  sharedProductRoutes(backend, workshop, readers)
  taskRoutes(backend, workshop.tasks)
  streamRoutes(backend, workshop.progressStreams)
  app.addHook('onRequest', async (request) => {
    const person = backend.findUser(request)
    if (!person) return
    if (addresses.get(person.id) !== backend.originOf(request))
      addresses.put(person.id, backend.originOf(request))
    const language = request.headers['x-user-language']
    if (language) languages.set(person.id, parseLanguageCode(language))
  })
  app.addHook('preClose', async () => closing.abort())
  app.addHook('onReady', async () => tidyUp())

  groups.onLeft(({ id }) => {
    if (!groups.byId(id)) cancelTasks(backend, workshop, id)
  })

  messaging.onMessage((message) => {
    const group = groups.byImId(message.groupId)
    const payload = groupMessages.parsePayload(message)
    const askerId = accountIdFromIm(message.from)
    if (!group) return
    const isSaid = askerId !== assistantId && payload.message_type !== MessageType.system
    const isCalled = isAddressedToAssistant(group, askerId, payload)
    if (
      !isCalled &&
      !(isSaid && workshop.expectedReplies.isUnmentionedAnswer(group.id, askerId, textToWholeGroup(payload)))
    )
      return
    const said = stripGreeting(removeMentions(payload))
    const { parent } = payload
    const language = detectLanguage(said, spoken.get(group.id) ?? languages.get(askerId))
    const text = stripAssistantName(group.assistant.nickname, said, language) ?? said
    spoken.set(group.id, language)
    const brought = sharedTitleOrFileName(payload)
    const question = {
      group,
      asker: groupMessages.userIn(group, askerId),
      messageId: payload.id!,
      // The title of an article orders nothing.
      text: brought?.shared === undefined ? text : '',
      language,
      photos: [...photoUrls(payload), ...(parent ? photoUrls(parent) : [])],
      ...brought,
      isOverheard: !isCalled || !!payload.attachments?.length,
      quotedId: parent?.id,
      quoted: parent
        ? topicOfMessage(parent)
        : (brought?.shared ?? brought?.file?.replace(/\.\w+$/, '') ?? ''),
    }
    play(question, answer)
  })

  backend.startAssistantTask = (group, asker, wish, language) =>
    play({ group, asker, messageId: randomUUID(), text: '', language, photos: [], quoted: '', wish }, answer)

  /** Interrupted by the end of the back end, it goes on after its next start. */
  function play(question: Question, act: (scene: ReplyContext) => Promise<void>): void {
    const scene = new ReplyContext(
      backend,
      truncateQuestion(question),
      closing.signal,
      () => addresses.get(question.asker.id) ?? '',
    )
    store
      .transaction(() => act(scene))
      .catch((error) => {
        if (closing.signal.aborted || error instanceof QuestionCanceled) return
        console.error('The assistant lost its thread:', error)
        failAndRefund(scene, workshop)
      })
  }

  async function answer(scene: ReplyContext): Promise<void> {
    const { text, language, photos, quoted, file, shared, isOverheard, wish: known } = scene.question
    if (known) return fulfillIntent(scene, workshop, known)
    const { expectation, isOpen, ...spokenOf } = workshop.expectedReplies.matchAndClear(scene.question)
    for (const { pattern, run } of scripts) {
      // "Games" may be what the slides are to be about.
      const match = !isOpen && text.match(pattern)
      if (match) return run(scene, ...match.slice(1).map((captured) => captured ?? ''))
    }
    const wish = parseIntent(text, language)
    const isOfPhoto =
      photos.length > 0 && wish?.kind === 'picture' && /^(?:this|it|me|us)?\b/i.test(wish.topic)
    if (wish && !isOfPhoto && !(expectation && couldBeAnswer(wish, text))) {
      const known = { quoted, subject: resolveReferredTopic(wish, text, spokenOf) }
      const isGuess = wish.isGuess || isOverheard || isOpen
      return sendReply(scene, workshop, resolveIntent({ ...wish, isGuess }, language, known))
    }
    if (expectation && !file && !shared) return expectation.run(scene)
    if (photos.length > 0) return commentOnPhoto(scene, workshop)
    return sendReply(scene, workshop, quickAnswer(scene) ?? answers.answer(scene.question))
  }

  /** What a restart has interrupted: answers are completed, questions answered, and the work on tasks goes on. */
  function tidyUp(): void {
    const unfinished = store.collection<string>('assistant.unfinished')
    for (const [messageId, content] of unfinished.entries()) {
      groupMessages.edit(messageId, { content, ...streamingFinished })
      unfinished.delete(messageId)
      const message = messaging.message(messageId)
      if (message) backend.messageNotifications.notify(message)
    }
    for (const task of workshop.tasks.all()) {
      const group = groups.byId(task.groupId)
      if (!group) {
        backend.credits.refund(task.userId, task.conversationId)
        workshop.tasks.end(task)
        continue
      }
      const asker = groupMessages.userIn(group, task.userId)
      const finish = task.kind === 'product' ? finishProduct : finishTemplate
      const { questionId: messageId = task.id, language = 'en' } = task
      play({ group, asker, messageId, text: '', language, photos: [], quoted: '' }, (scene) =>
        finish(scene, workshop, task),
      )
    }
    const questions = store.collection<OpenQuestion>('assistant.questions')
    for (const [id, { groupId, userId, ...question }] of questions.entries()) {
      const group = groups.byId(groupId)
      if (group) play({ ...question, group, asker: groupMessages.userIn(group, userId) }, answer)
      else questions.delete(id)
    }
  }
}

/** People reply to whole articles. */
const truncateQuestion = ({ text, quoted, shared, file, wish, ...question }: Question): Question => ({
  ...question,
  text: truncateText(text),
  quoted: truncateText(quoted),
  ...(shared !== undefined && { shared: truncateText(shared) }),
  ...(file !== undefined && { file: truncateText(file) }),
  ...(wish && { wish: { ...wish, topic: truncateText(wish.topic) } }),
})

/** What stands at the beginning. Names may have spaces in them, and begin with one another. */
function removeMentions({ content = '', mention_users: mentions = [] }: MessagePayload): string {
  const names = mentions.flatMap(({ username = '', usernick = '' }) => [usernick, username]).filter(Boolean)
  return names
    .sort((one, other) => other.length - one.length)
    .reduce<string>(
      (text, name) => text.replaceAll(`@${name}`, ''),
      truncateText(content).replaceAll('＠', '@'),
    )
    .replace(/(?<!\S)@\S+/g, '')
    .trim()
}

/** What a quoted message is about: a report about its title, and the assistant's own words about what stands out. */
function topicOfMessage({ content = '', sender_user: sender }: MessagePayload): string {
  const made = parseJsonObject(content)
  if (made) return String(made.title ?? '')
  if (sender?.id === assistantId) return /\*\*(.+?)\*\*/.exec(content)?.[1] ?? ''
  return content
}

const sharedContentTypes: unknown[] = [
  ContentType.shareNews,
  ContentType.shareReport,
  ContentType.shareSlides,
  ContentType.shareTemplate,
]

/** What came with a message beside photos: the title of something that was shared, or the name of a file. */
function sharedTitleOrFileName({ attachments = [], content = '', content_type: type }: MessagePayload) {
  if (sharedContentTypes.includes(type)) return { shared: content }
  const file = attachments.find(({ attachment_type: type }) => type !== 1)
  return file && { file: String(file.file_name ?? '') }
}

/** The cover of a report is no photo. */
function photoUrls({ attachments = [], content, content_type: contentType }: MessagePayload): string[] {
  if (sharedContentTypes.includes(contentType)) return []
  const attached = attachments.map(({ attachment_type: type, attachment_url: url }) => type === 1 && url)
  const { vtype, link_url: made } = parseJsonObject(content) ?? {}
  return [...attached, vtype === 'image' && made].filter((url) => typeof url === 'string')
}

/** Nothing for a photo, nor for what is said to one of them. */
const textToWholeGroup = ({ content = '', mention_users: mentions, message_type, parent }: MessagePayload) =>
  message_type === MessageType.chat && !mentions?.length && !parent ? content : ''

/** By a mention, by a reply to it, or by any word in a person's own group with it. */
function isAddressedToAssistant(group: Group, askerId: string, payload: MessagePayload): boolean {
  const { message_type: type, mention_users: mentions = [], parent } = payload
  if (askerId === assistantId || type === MessageType.system || type === MessageType.retweet) return false
  const isMentioned = mentions.some(({ id }) => id === assistantId) || parent?.sender_user?.id === assistantId
  return isMentioned || type === MessageType.atAssistant || group.type === 0
}
