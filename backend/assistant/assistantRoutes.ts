import { randomUUID } from 'node:crypto'
import { objectIn } from '../../src/core/json/Codec'
import type { Backend } from '../Backend'
import { assistantId, type Group } from '../groups/Groups'
import { ContentType, type MessagePayload, MessageType } from '../groups/MessagePayload'
import { accountId } from '../messaging/credentials'
import { Answers } from './answers'
import { Expectations } from './Expectations'
import { withoutGreeting } from './languages/smallTalk'
import { asLanguage, type Language, languageOf } from './languages/speech'
import { callOff, finishProduct, giveUp, type Workshop } from './makeProduct'
import { productRoutes } from './productRoutes'
import { Products } from './products/Products'
import { Readers } from './products/Readers'
import { quickAnswer } from './quickAnswer'
import { CalledOff, finished, type OpenQuestion, type Question, Scene } from './Scene'
import { saidTo } from './saidTo'
import { admire, finishTemplate, fulfil, scriptsWith } from './scripts'
import { mayAnswer, referredSubject, settle } from './settle'
import { sharedProductRoutes } from './sharedProductRoutes'
import { speak } from './speak'
import { streamRoutes } from './stream/streamRoutes'
import { Works } from './stream/Works'
import { Tasks } from './Tasks'
import { taskRoutes } from './taskRoutes'
import { wishIn } from './wishes'

/** Looking for the wish, or for what it is about, in a longer text would keep everybody waiting. */
const longestText = 2000
const beginningOf = (text: string) => text.slice(0, longestText)

/** The member who never sleeps: reads along, and answers by script when it is spoken to. */
export function assistantRoutes(backend: Backend): void {
  const { app, groups, groupMessages, messaging, store } = backend
  const closing = new AbortController()
  const workshop: Workshop = {
    tasks: new Tasks(store),
    products: new Products(store),
    works: new Works(store, closing.signal, backend.settings),
    expectations: new Expectations(),
  }
  const scripts = scriptsWith(workshop)
  const answers = new Answers()
  /** Where each person reached the back end last: the addresses of its pictures begin with it. */
  const addresses = store.collection<string>('assistant.addresses')
  /** Of their apps. */
  const languages = new Map<string, Language>()
  /** By group, the one in which somebody has spoken to it last: "ja" doesn't tell. */
  const spoken = new Map<string, Language>()

  const readers = new Readers(backend, workshop.works)

  productRoutes(backend, workshop.products, readers)
  sharedProductRoutes(backend, workshop, readers)
  taskRoutes(backend, workshop.tasks)
  streamRoutes(backend, workshop.works)
  app.addHook('onRequest', async (request) => {
    const person = backend.personOf(request)
    if (!person) return
    if (addresses.get(person.id) !== backend.originOf(request))
      addresses.put(person.id, backend.originOf(request))
    const language = request.headers['x-user-language']
    if (language) languages.set(person.id, asLanguage(language))
  })
  app.addHook('preClose', async () => closing.abort())
  app.addHook('onReady', async () => tidyUp())

  groups.onLeft(({ id }) => {
    if (!groups.byId(id)) callOff(backend, workshop, id)
  })

  messaging.onMessage((message) => {
    const group = groups.byIm(message.groupId)
    const payload = groupMessages.read(message)
    const askerId = accountId(message.from)
    if (!group) return
    const isSaid = askerId !== assistantId && payload.message_type !== MessageType.system
    const isCalled = isAsked(group, askerId, payload)
    if (!isCalled && !(isSaid && workshop.expectations.isAnswer(group.id, askerId, saidToAll(payload))))
      return
    const said = withoutGreeting(withoutMentions(payload))
    const { parent } = payload
    const language = languageOf(said, spoken.get(group.id) ?? languages.get(askerId))
    const text = saidTo(group.assistant.nickname, said, language) ?? said
    spoken.set(group.id, language)
    const brought = broughtIn(payload)
    const question = {
      group,
      asker: groupMessages.person(group, askerId),
      messageId: payload.id!,
      // The title of an article orders nothing.
      text: brought?.shared === undefined ? text : '',
      language,
      photos: [...photosIn(payload), ...(parent ? photosIn(parent) : [])],
      ...brought,
      isOverheard: !isCalled || !!payload.attachments?.length,
      quotedId: parent?.id,
      quoted: parent ? subjectOf(parent) : (brought?.shared ?? brought?.file?.replace(/\.\w+$/, '') ?? ''),
    }
    play(question, answer)
  })

  backend.fulfilWish = (group, asker, wish, language) =>
    play({ group, asker, messageId: randomUUID(), text: '', language, photos: [], quoted: '', wish }, answer)

  /** Interrupted by the end of the back end, it goes on after its next start. */
  function play(question: Question, act: (scene: Scene) => Promise<void>): void {
    const scene = new Scene(
      backend,
      inShort(question),
      closing.signal,
      () => addresses.get(question.asker.id) ?? '',
    )
    store
      .together(() => act(scene))
      .catch((error) => {
        if (closing.signal.aborted || error instanceof CalledOff) return
        console.error('The assistant lost its thread:', error)
        giveUp(scene, workshop)
      })
  }

  async function answer(scene: Scene): Promise<void> {
    const { text, language, photos, quoted, file, shared, isOverheard, wish: known } = scene.question
    if (known) return fulfil(scene, workshop, known)
    const { expectation, isOpen, ...spokenOf } = workshop.expectations.take(scene.question)
    for (const { words, play } of scripts) {
      // "Games" may be what the slides are to be about.
      const match = !isOpen && text.match(words)
      if (match) return play(scene, ...match.slice(1).map((captured) => captured ?? ''))
    }
    const wish = wishIn(text, language)
    const isOfPhoto =
      photos.length > 0 && wish?.kind === 'picture' && /^(?:this|it|me|us)?\b/i.test(wish.topic)
    if (wish && !isOfPhoto && !(expectation && mayAnswer(wish, text))) {
      const known = { quoted, subject: referredSubject(wish, text, spokenOf) }
      const isGuess = wish.isGuess || isOverheard || isOpen
      return speak(scene, workshop, settle({ ...wish, isGuess }, language, known))
    }
    if (expectation && !file && !shared) return expectation.play(scene)
    if (photos.length > 0) return admire(scene, workshop)
    return speak(scene, workshop, quickAnswer(scene) ?? answers.to(scene.question))
  }

  /** What a restart has interrupted: answers are completed, questions answered, and the work on tasks goes on. */
  function tidyUp(): void {
    const unfinished = store.collection<string>('assistant.unfinished')
    for (const [messageId, content] of unfinished.entries()) {
      groupMessages.edit(messageId, { content, ...finished })
      unfinished.delete(messageId)
      const message = messaging.message(messageId)
      if (message) backend.messageNotices.tellOf(message)
    }
    for (const task of workshop.tasks.all()) {
      const group = groups.byId(task.groupId)
      if (!group) {
        backend.credits.giveBack(task.userId, task.conversationId)
        workshop.tasks.end(task)
        continue
      }
      const asker = groupMessages.person(group, task.userId)
      const finish = task.kind === 'product' ? finishProduct : finishTemplate
      const { questionId: messageId = task.id, language = 'en' } = task
      play({ group, asker, messageId, text: '', language, photos: [], quoted: '' }, (scene) =>
        finish(scene, workshop, task),
      )
    }
    const questions = store.collection<OpenQuestion>('assistant.questions')
    for (const [id, { groupId, userId, ...question }] of questions.entries()) {
      const group = groups.byId(groupId)
      if (group) play({ ...question, group, asker: groupMessages.person(group, userId) }, answer)
      else questions.delete(id)
    }
  }
}

/** People reply to whole articles. */
const inShort = ({ text, quoted, shared, file, wish, ...question }: Question): Question => ({
  ...question,
  text: beginningOf(text),
  quoted: beginningOf(quoted),
  ...(shared !== undefined && { shared: beginningOf(shared) }),
  ...(file !== undefined && { file: beginningOf(file) }),
  ...(wish && { wish: { ...wish, topic: beginningOf(wish.topic) } }),
})

/** What stands at the beginning. Names may have spaces in them, and begin with one another. */
function withoutMentions({ content = '', mention_users: mentions = [] }: MessagePayload): string {
  const names = mentions.flatMap(({ username = '', usernick = '' }) => [usernick, username]).filter(Boolean)
  return names
    .sort((one, other) => other.length - one.length)
    .reduce<string>(
      (text, name) => text.replaceAll(`@${name}`, ''),
      beginningOf(content).replaceAll('＠', '@'),
    )
    .replace(/(?<!\S)@\S+/g, '')
    .trim()
}

/** What a quoted message is about: a report about its title, and the assistant's own words about what stands out. */
function subjectOf({ content = '', sender_user: sender }: MessagePayload): string {
  const made = objectIn(content)
  if (made) return String(made.title ?? '')
  if (sender?.id === assistantId) return /\*\*(.+?)\*\*/.exec(content)?.[1] ?? ''
  return content
}

const sharing: unknown[] = [
  ContentType.shareNews,
  ContentType.shareReport,
  ContentType.shareSlides,
  ContentType.shareTemplate,
]

/** What came with a message beside photos: the title of something that was shared, or the name of a file. */
function broughtIn({ attachments = [], content = '', content_type: type }: MessagePayload) {
  if (sharing.includes(type)) return { shared: content }
  const file = attachments.find(({ attachment_type: type }) => type !== 1)
  return file && { file: String(file.file_name ?? '') }
}

/** The cover of a report is no photo. */
function photosIn({ attachments = [], content, content_type: contentType }: MessagePayload): string[] {
  if (sharing.includes(contentType)) return []
  const attached = attachments.map(({ attachment_type: type, attachment_url: url }) => type === 1 && url)
  const { vtype, link_url: made } = objectIn(content) ?? {}
  return [...attached, vtype === 'image' && made].filter((url) => typeof url === 'string')
}

/** Nothing for a photo, nor for what is said to one of them. */
const saidToAll = ({ content = '', mention_users: mentions, message_type, parent }: MessagePayload) =>
  message_type === MessageType.chat && !mentions?.length && !parent ? content : ''

/** By a mention, by a reply to it, or by any word in a person's own group with it. */
function isAsked(group: Group, askerId: string, payload: MessagePayload): boolean {
  const { message_type: type, mention_users: mentions = [], parent } = payload
  if (askerId === assistantId || type === MessageType.system || type === MessageType.retweet) return false
  const isMentioned = mentions.some(({ id }) => id === assistantId) || parent?.sender_user?.id === assistantId
  return isMentioned || type === MessageType.atAssistant || group.type === 0
}
