import { randomUUID } from 'node:crypto'
import { parseJsonObject } from '../../src/core/json/Codec'
import { GroupType } from '../../src/model/group/GroupExtension'
import { AttachmentCode } from '../../src/model/message/GroupChatAttachmentsModel'
import type { Backend } from '../Backend'
import { assistantId, type Group } from '../groups/Groups'
import { ContentType, type MessagePayload, MessageType } from '../groups/MessagePayload'
import { accountIdFromIm } from '../messaging/imUserId'
import { CannedAnswers } from './CannedAnswers'
import { clarifyIntent, couldBeAnswer, refersToPhoto, resolveReferredTopic } from './clarifyIntent'
import { commentOnPhoto, createCommands, fulfillIntent, runPhotoTemplateTask } from './commands'
import { ExpectedReplies } from './ExpectedReplies'
import { stripOpeners } from './languages/detectSmallTalk'
import { detectLanguage, type Language, parseLanguageCode } from './languages/translations'
import { type AssistantState, cancelGroupTasks, postFailureAndRefund, runProductTask } from './makeProduct'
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
import { replyOrFulfillIntent } from './replyOrFulfillIntent'
import { sharedProductRoutes } from './sharedProductRoutes'
import { ProgressStreams } from './stream/ProgressStreams'
import { streamRoutes } from './stream/streamRoutes'
import { stripAssistantName } from './stripAssistantName'
import { taskRoutes } from './taskRoutes'

/** Parsing longer texts takes so long that it would block all other requests. */
const maxTextLength = 2000
const truncateText = (text: string) => text.slice(0, maxTextLength)

/** Lets the assistant read all messages, and answer from scripts when it is addressed. */
export function startAssistant(backend: Backend): void {
  const { app, groups, groupMessages, messaging, store } = backend
  const closing = new AbortController()
  const state: AssistantState = {
    tasks: new RunningTasks(store),
    products: new ProductStore(store),
    progressStreams: new ProgressStreams(store, closing.signal, backend.settings),
    expectedReplies: new ExpectedReplies(),
  }
  const commands = createCommands(state)
  const answers = new CannedAnswers()
  /** The origin at which each user last reached the back end, for URLs in messages. */
  const origins = store.collection<string>('assistant.addresses')
  /** The app language of each user. */
  const appLanguages = new Map<string, Language>()
  /**
   * The language that was last used with the assistant in each group, for texts like "ja" that are too short to tell.
   */
  const groupLanguages = new Map<string, Language>()

  const productAccess = new ProductAccess(backend, state.progressStreams)

  productRoutes(backend, state.products, productAccess)
  sharedProductRoutes(backend, state, productAccess)
  taskRoutes(backend, state.tasks)
  streamRoutes(backend, state.progressStreams)
  app.addHook('onRequest', async (request) => {
    const user = backend.findUser(request)
    if (!user) return
    if (origins.get(user.id) !== backend.originOf(request)) origins.put(user.id, backend.originOf(request))
    const language = request.headers['x-user-language']
    if (language) appLanguages.set(user.id, parseLanguageCode(language))
  })
  app.addHook('preClose', async () => closing.abort())
  app.addHook('onReady', async () => resumeInterruptedWork())

  groups.onLeft(({ id }) => {
    if (!groups.byId(id)) cancelGroupTasks(backend, state, id)
  })

  messaging.onMessage((message) => {
    const group = groups.byImId(message.groupId)
    const payload = groupMessages.parsePayload(message)
    const askerId = accountIdFromIm(message.from)
    if (!group) return
    const isFromUser = askerId !== assistantId && payload.message_type !== MessageType.system
    const isAddressed = isAddressedToAssistant(group, askerId, payload)
    const isUnmentionedAnswer =
      !isAddressed &&
      isFromUser &&
      state.expectedReplies.consumeUnmentionedAnswer(group.id, askerId, textToWholeGroup(payload))
    if (!isAddressed && !isUnmentionedAnswer) return
    const messageText = stripOpeners(removeMentions(payload))
    const { parent } = payload
    const language = detectLanguage(messageText, groupLanguages.get(group.id) ?? appLanguages.get(askerId))
    const text = stripAssistantName(group.assistant.nickname, messageText, language) ?? messageText
    groupLanguages.set(group.id, language)
    const attached = sharedTitleOrFileName(payload)
    const question = {
      group,
      asker: groupMessages.userIn(group, askerId),
      messageId: payload.id!,
      // The title of a shared article isn't a request.
      text: attached?.shared === undefined ? text : '',
      language,
      photos: [...photoUrls(payload), ...(parent ? photoUrls(parent) : [])],
      ...attached,
      isOverheard: !isAddressed || !!payload.attachments?.length,
      quotedId: parent?.id,
      quoted: parent
        ? topicOfMessage(parent)
        : (attached?.shared ?? attached?.file?.replace(/\.\w+$/, '') ?? ''),
    }
    startAnswer(question, answer)
  })

  backend.startAssistantTask = (group, asker, intent, language) =>
    startAnswer(
      { group, asker, messageId: randomUUID(), text: '', language, photos: [], quoted: '', wish: intent },
      answer,
    )

  /** Starts an answer. If the back end shuts down meanwhile, `resumeInterruptedWork` continues after the restart. */
  function startAnswer(question: Question, answerQuestion: (context: ReplyContext) => Promise<void>): void {
    const context = new ReplyContext(
      backend,
      truncateQuestion(question),
      closing.signal,
      () => origins.get(question.asker.id) ?? '',
    )
    store
      .transaction(() => answerQuestion(context))
      .catch((error) => {
        if (closing.signal.aborted || error instanceof QuestionCanceled) return
        console.error('The assistant failed to answer:', error)
        postFailureAndRefund(context, state)
      })
  }

  /** Looks for a command, a request, an answer to the assistant's question, and a photo, in this order. */
  async function answer(context: ReplyContext): Promise<void> {
    const { text, language, photos, quoted, file, shared, isOverheard, wish: knownIntent } = context.question
    if (knownIntent) return fulfillIntent(context, state, knownIntent)
    const { expectedReply, acceptsAnyText, ...previousTopic } = state.expectedReplies.matchAndClear(
      context.question,
    )
    // "Games" may be the topic that the assistant asked for.
    const possibleCommands = acceptsAnyText ? [] : commands
    for (const { pattern, run } of possibleCommands) {
      const match = text.match(pattern)
      if (match) return run(context, ...match.slice(1).map((captured) => captured ?? ''))
    }
    const intent = parseIntent(text, language)
    const isAboutPhoto = photos.length > 0 && intent?.kind === 'picture' && refersToPhoto(intent.topic)
    const isAnswer = intent && expectedReply && couldBeAnswer(intent, text)
    if (intent && !isAboutPhoto && !isAnswer) {
      const references = { quoted, referredTopic: resolveReferredTopic(intent, text, previousTopic) }
      const isGuess = intent.isGuess || isOverheard || acceptsAnyText
      return replyOrFulfillIntent(context, state, clarifyIntent({ ...intent, isGuess }, language, references))
    }
    if (expectedReply && !file && !shared) return expectedReply.run(context)
    if (photos.length > 0) return commentOnPhoto(context, state)
    return replyOrFulfillIntent(context, state, quickAnswer(context) ?? answers.answer(context.question))
  }

  /** Completes streamed messages, continues tasks and answers questions that a restart interrupted. */
  function resumeInterruptedWork(): void {
    const unfinished = store.collection<string>('assistant.unfinished')
    for (const [messageId, content] of unfinished.entries()) {
      groupMessages.edit(messageId, { content, ...streamingFinished })
      unfinished.delete(messageId)
      const message = messaging.message(messageId)
      if (message) backend.messageNotifications.notify(message)
    }
    for (const task of state.tasks.all()) {
      const group = groups.byId(task.groupId)
      if (!group) {
        backend.credits.refund(task.userId, task.conversationId)
        state.tasks.end(task)
        continue
      }
      const asker = groupMessages.userIn(group, task.userId)
      const runTask = task.kind === 'product' ? runProductTask : runPhotoTemplateTask
      const { questionId: messageId = task.id, language = 'en' } = task
      startAnswer({ group, asker, messageId, text: '', language, photos: [], quoted: '' }, (context) =>
        runTask(context, state, task),
      )
    }
    const questions = store.collection<OpenQuestion>('assistant.questions')
    for (const [id, { groupId, userId, ...question }] of questions.entries()) {
      const group = groups.byId(groupId)
      if (group) startAnswer({ ...question, group, asker: groupMessages.userIn(group, userId) }, answer)
      else questions.delete(id)
    }
  }
}

/** Truncates all texts of a question, because users can reply to very long articles. */
const truncateQuestion = ({ text, quoted, shared, file, wish, ...question }: Question): Question => ({
  ...question,
  text: truncateText(text),
  quoted: truncateText(quoted),
  ...(shared !== undefined && { shared: truncateText(shared) }),
  ...(file !== undefined && { file: truncateText(file) }),
  ...(wish && { wish: { ...wish, topic: truncateText(wish.topic) } }),
})

/** Removes all mentions, the longest names first: names can contain spaces and start with another member's name. */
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

/** The topic of a quoted message: the title of a report, or the bold part of the assistant's own answer. */
function topicOfMessage({ content = '', sender_user: sender }: MessagePayload): string {
  const product = parseJsonObject(content)
  if (product) return String(product.title ?? '')
  if (sender?.id === assistantId) return /\*\*(.+?)\*\*/.exec(content)?.[1] ?? ''
  return content
}

const sharedContentTypes: unknown[] = [
  ContentType.shareNews,
  ContentType.shareReport,
  ContentType.shareSlides,
  ContentType.shareTemplate,
]

/** The title of shared content, or the name of an attached file that isn't a photo. */
function sharedTitleOrFileName({ attachments = [], content = '', content_type: type }: MessagePayload) {
  if (sharedContentTypes.includes(type)) return { shared: content }
  const file = attachments.find(({ attachment_type: type }) => type !== AttachmentCode.image)
  return file && { file: String(file.file_name ?? '') }
}

/** Leaves out the covers of shared content. */
function photoUrls({ attachments = [], content, content_type: contentType }: MessagePayload): string[] {
  if (sharedContentTypes.includes(contentType)) return []
  const attached = attachments.map(
    ({ attachment_type: type, attachment_url: url }) => type === AttachmentCode.image && url,
  )
  const { vtype, link_url: generatedUrl } = parseJsonObject(content) ?? {}
  return [...attached, vtype === 'image' && generatedUrl].filter((url) => typeof url === 'string')
}

/** Empty for photos, replies and messages that mention a member, which aren't answers to the assistant. */
const textToWholeGroup = ({ content = '', mention_users: mentions, message_type, parent }: MessagePayload) =>
  message_type === MessageType.chat && !mentions?.length && !parent ? content : ''

/** True if the message mentions the assistant, replies to it, or is in a user's own chat with it. */
function isAddressedToAssistant(group: Group, askerId: string, payload: MessagePayload): boolean {
  const { message_type: type, mention_users: mentions = [], parent } = payload
  if (askerId === assistantId || type === MessageType.system || type === MessageType.retweet) return false
  const isMentionedOrQuoted =
    mentions.some(({ id }) => id === assistantId) || parent?.sender_user?.id === assistantId
  return isMentionedOrQuoted || type === MessageType.atAssistant || group.type === GroupType.assistant
}
