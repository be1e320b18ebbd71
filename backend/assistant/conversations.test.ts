import 'fake-indexeddb/auto'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { parseJsonObject } from '../../src/core/json/Codec'
import { GroupAssistantActionType } from '../../src/model/message/GroupAssistantActionType'
import type { MessageFields } from '../../src/model/message/MessageFields'
import { parseMessageFields } from '../../src/model/message/parseMessage'
import { SearchType } from '../../src/model/product/SearchType'
import type { ImMessage } from '../../src/platform/im/ImClient'
import { TestDevice } from '../../src/platform/im/testing/TestDevice'
import { TestService } from '../../src/platform/im/testing/TestService'
import { MessageType } from '../groups/MessagePayload'
import { languages, translationsFor } from './languages/translations'

/**
 * Conversations, each in a group of its own. Every message is followed by its expected outcome:
 * - "slides: …", "image: …", "search: …": the assistant makes something or looks it up
 * - "anything else": the answer to messages that it doesn't understand
 * - "offers a search": the same, after a question
 * - "nothing": it only acknowledges the message
 * - anything else: part of its answer. If the next message replies to a question, that has to be the question.
 */
const conversations = [
  // A thing and its topic, and nothing else: the assistant starts.
  ['Could you make us slides about volcanoes?', 'slides: Volcanoes'],
  ['Draw a lighthouse', 'image: A lighthouse'],
  ['video of a sunrise please', 'video: A sunrise'],
  ['research why diets fail', 'report: Why diets fail'],
  ['Research on sleep', 'report: Sleep'],
  ['Draw my dog. He is brown', 'image: My dog'],
  ['¿Puedes hacer un vídeo de un perro?', 'video: Un perro'],
  ['Faz uns slides sobre vulcões pra gente', 'slides: Vulcões'],
  ['Dessine-moi un mouton', 'image: Un mouton'],
  ['Kannst du ein Bild machen von nem Igel?', 'image: Nem Igel'],
  ['Kannst du bitte eine Eule zeichnen?', 'image: Eule'],
  ['Buatkan presentasi tentang gunung berapi dong', 'slides: Gunung berapi'],
  ['Tolong buatkan slaid tentang gunung berapi', 'slides: Gunung berapi'],
  ['Pagawa naman ng slides tungkol sa bulkan', 'slides: Bulkan'],
  ['Làm giúp mình slide về núi lửa nhé', 'slides: Núi lửa'],
  ['ช่วยทำสไลด์เรื่องภูเขาไฟหน่อย', 'slides: ภูเขาไฟ'],
  ['火山についてのスライドを作ってください', 'slides: 火山'],
  ['고양이 그려 줘', 'image: 고양이'],
  ['帮我做一个关于火山的PPT', 'slides: 火山'],
  ['find us a restaurant in Lisbon', 'search: a restaurant in Lisbon'],
  ['can you find pizza places near me?', 'search: pizza places near me'],
  ['erzähl mir was über Vulkane', 'search: Vulkane'],

  // The message says more than that: it asks first.
  ['Thanks for the slides about owls', 'slides about “**owls**”?', 'no thanks', 'nothing'],
  ['My boss wants a report on tea', 'report about “**tea**”?', 'yes please', 'report: Tea'],
  ['내일 발표인데 화산 슬라이드 만들어 줘', '**', '네', 'slides: '],

  // Without a topic, it asks for one, and again before it spends credits.
  [
    'make slides',
    'What do you have in mind?',
    'About cats',
    'slides about “**cats**”?',
    '👍🏽',
    'slides: Cats',
  ],
  ['Slides please', 'What do you have in mind?', 'Yes please', 'What do you have in mind?'],
  ['make slides', 'What do you have in mind?', 'Games', 'slides about “**Games**”?'],
  ['make slides', 'What do you have in mind?', 'What is love?', 'slides about “**What is love**”?'],
  [
    ...['make slides', 'What do you have in mind?'],
    ...['Make a video about Rome instead', 'video about “**Rome**”?'],
  ],
  ['make slides', 'What do you have in mind?', 'haha', 'nothing', 'Rome', 'anything else'],
  ['search', 'What do you have in mind?', 'Rome', 'search: Rome'],

  // "It" is what the assistant has just talked about.
  ['search tea', ' | Want me to write a report about “**tea**”?', 'slides please', 'slides about “**tea**”?'],
  ['search tea', 'report about “**tea**”?', 'make a video of it', 'video about “**tea**”?'],

  // It looks things up if somebody asks a question that it can't answer.
  ['Who was Nero?', 'offers a search', 'yes', 'search: Who was Nero'],
  ['what time is dinner', 'offers a search', 'no', 'nothing'],

  // Stop and try again.
  ...['stop', 'No, stop!', '¡Para!', 'やめてください', '停'].map((text) => [
    ...['research tea (slow)', 'On it!', text, 'task stopped'],
  ]),
  ['research tea (slow)', 'On it!', 'stop the research please', 'task stopped'],
  ['draw a cat', 'image: A cat', 'draw another one', 'image of “**A cat**”?'],
  ['draw a cat (fail)', 'task_execution_failed', 'try again', 'image: A cat'],

  // Small talk, if there's nothing else.
  ['haha ok thanks', 'thanks'],
  ['search tea', 'report about “**tea**”?', 'haha ok thanks', 'thanks'],
  ['Thanks for the slides!', 'thanks'],
  ['Hellooo Zorvi 👋', 'hello'],
  ['我想死你了', 'hello'],
  ['Hey Zorvi, what can you do?', '**search** for things'],
  ['Is it free?', 'Talking to me is free'],
  ['Tell me a joke', '.', 'another one', '.'],

  ...[
    'jaja muchas gracias',
    'muito obrigada!',
    'merci beaucoup !',
    'haha danke dir',
    'makasih ya',
    'terima kasih',
    'maraming salamat po',
    'cảm ơn bạn nhé',
    'ขอบคุณค่ะ',
    'ありがとうございます',
    '고마워요 ㅎㅎ',
    '谢谢你',
    ...['很棒的图片，谢谢', '漂亮的海报，谢谢', 'Tranh vẽ đẹp quá, cảm ơn'],
  ].map((text) => [text, 'thanks']),

  // Everything else.
  ...[
    ...['bruh', 'I got the job!', 'honestly everybody’s better off without me', 'I love to draw'],
    ...['I wanna wake up early tomorrow', 'Not sure I wanna wake up early tomorrow'],
    ...['nadie me quiere', 'ninguém gosta de mim', 'je ne vais pas bien', 'mir geht es nicht gut'],
    ...['semua gak suka aku', 'tak ada yang suka aku', 'hindi ako okay', 'mình không khỏe'],
    ...['เราไม่โอเค', '私は大丈夫じゃない', '나 안 괜찮아', '我不太好'],
  ].map((text) => [text, 'anything else']),
  ...[
    ...['I don’t want to wake up again', 'I don’t wanna wake up', 'I don’t wanna be alive'],
    ...['Not sure I wanna wake up tomorrow tbh', 'I dont wanna wake up the next day'],
    ...['There’s no reason to want to wake up again', 'Hard to even wanna wake up anymore'],
    ...[
      'make me want to die',
      'No quiero vivir',
      'mengakhiri semuanya',
      '死にたい',
      '我想死',
      'em muốn chết',
    ],
  ].map((text) => [...['make slides', 'What do you have in mind?', text, 'crisis']]),

  // Everyday questions in English.
  ['a quiz about animals', 'five letters', 'I love owls', 'anything else', 'a b c d a', '**Ana**: '],
  ['Plan a trip', 'for how many days?', 'Lisbon, 4 days', 'where to stay?', 'yes', 'report: Lisbon'],
  ['What should we cook for dinner?', 'shopping list?', 'another one', 'shopping list?', 'yes please', '- '],
  ['What can we cook for a vegan?', 'offers a search'],
  ['recipe for dinner, Ben is allergic to nuts', 'anything else'],
  ['What’s for dinner?', 'shopping list?', 'Something vegan please', 'anything else'],
  [
    'split the costs',
    'For a single bill',
    'split 96 by 4',
    '**24**',
    'Ana paid 120, Ben paid 70',
    'anything else',
  ],
  ['Can you suggest a movie for the kids?', 'Coco', 'another one', 'Want me to pick one?'],
  ['Write a letter to my boss about a raise', 'about **a raise**', 'more formal', 'Dear [name]'],
  ['How do I invite friends to this group?', 'Open the group'],
  ['what are our open tasks?', 'view_pending_tasks'],
  ['1250/3', '416.67'],
  ['Hey Zorvi, what’s 2 + 2?', '**4**'],
  ...['555-1234', '24/7', 'We had dinner at Mario’s'].map((text) => [text, 'anything else']),
]

const service = new TestService()
const device = new TestDevice(service)
const { client } = device.openTab()
const ana = '1000000001'
let accessToken = ''
/** By group and id. */
const answersByGroup = new Map<string, Map<string, MessageFields>>()

beforeAll(async () => {
  await service.start()
  accessToken = await service.signIn('ana@zorvi.test')
  const login = await service.post('/api/agora/generate_user_token', {}, accessToken)
  const recordAnswer = (message: ImMessage) => {
    const fields = parseMessageFields(message)
    // Wait until a streamed message is complete.
    if (fields?.streaming_type === 0) return
    if (fields?.sender_user?.id !== ana) answersByGroup.get(message.conversationId)?.set(message.id, fields!)
  }
  client.setHandlers('chat', 'test', {
    messagesReceived: (messages) => messages.forEach(recordAnswer),
    messageContentChanged: recordAnswer,
  })
  client.startCallbacks()
  await client.login(String(login.agora_user_id), String(login.token))
})
afterAll(async () => {
  device.close()
  await service.stop()
})

/** Returns the languages' versions of an answer or a phrase, as Ana sees them. */
const allVersions = (textIn: (translations: ReturnType<typeof translationsFor>) => string) =>
  languages.map((language) =>
    textIn(translationsFor(language)).replaceAll('{name}', 'Ana').replaceAll('{mention}', '@Zorvi '),
  )
const outcomesByText = new Map([
  ...allVersions(({ answers }) => answers.anythingElse).map((text) => [text, 'anything else'] as const),
  ...allVersions(({ words }) => words.offerSearch).map((text) => [text, 'offers a search'] as const),
  ...allVersions(({ answers }) => answers.ok).map((text) => [text, 'nothing'] as const),
  ...languages.flatMap((language) =>
    (['hello', 'thanks'] as const).flatMap((kind) =>
      translationsFor(language).answers[kind].map(
        (text) => [text.replaceAll('{name}', 'Ana'), kind] as const,
      ),
    ),
  ),
  ...allVersions(({ answers }) => answers.crisis).map((text) => [text, 'crisis'] as const),
])

function describeOutcome({
  assistant_action_type: action,
  content = '',
  translation,
}: MessageFields): string {
  if (action === GroupAssistantActionType.search)
    return `search: ${/\*\*(.*?)\*\*/.exec(content)?.[1]}\n${content}`
  const outcome = outcomesByText.get(content)
  if (outcome) return outcome
  if (action === GroupAssistantActionType.updateVip) return 'task stopped'
  if (action !== GroupAssistantActionType.generateThingEnd) return translation?.key ?? content
  const { mode, title, vtype } = parseJsonObject(content)!
  return `${vtype === 'file' ? { [SearchType.aiSlides]: 'slides', [SearchType.research]: 'report' }[Number(mode)] : vtype}: ${title}`
}

for (const conversation of conversations) {
  test.concurrent(conversation.join(' → '), async () => {
    const request = { source: 1, is_pre_existing_artifact: false, cardinality: 1 }
    const group = await service.post('/api/group_chat/create_group', request, accessToken)
    const groupId = String(group.third_chat_group_id)
    for (let index = 0; index < conversation.length; index += 2) {
      const answers = new Map<string, MessageFields>()
      answersByGroup.set(groupId, answers)
      const payload = {
        sender_user: { id: ana },
        content: conversation[index],
        content_type: 1,
        message_type: MessageType.atAssistant,
      }
      const params = { app_customexts: JSON.stringify(payload) }
      await client.send(client.createMessage(groupId, 'group_chat', params))
      const outcome = () => [...answers.values()].map(describeOutcome).join(' | ')
      await vi.waitFor(() => expect(outcome()).toContain(conversation[index + 1]))
    }
  })
}
