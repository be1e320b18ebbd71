import { GroupType } from '../../src/model/group/GroupExtension'
import { assistantId } from '../groups/Groups'
import { MessageType } from '../groups/MessagePayload'
import { accountIdFromIm } from '../messaging/imUserId'
import { type AssistantReply, moreRequest } from './AssistantReply'
import { calculate } from './calculate'
import { yes } from './languages/yesNo'
import type { ReplyContext } from './ReplyContext'

type Answer = (context: ReplyContext, ...captured: string[]) => string | AssistantReply | undefined

const randomItem = <T>(list: readonly T[]): T => list[Math.floor(Math.random() * list.length)]!

/** Answers that take no knowledge of the world. */
const quickAnswers: [pattern: RegExp, answer: Answer][] = [
  [/\b(?:flip|toss)\b.*\bcoin\b|^heads or tails/i, () => `🪙 **${randomItem(['Heads', 'Tails'])}!**`],
  [/\broll\b.*\b(?:dice|die)\b/i, () => `🎲 **${randomItem([1, 2, 3, 4, 5, 6])}**`],
  [
    /\bnumber (?:between|from) (\d+) (?:and|to) (\d+)/i,
    (_, from, to) => {
      const low = Math.min(Number(from), Number(to))
      const high = Math.max(Number(from), Number(to))
      return `**${low + Math.floor(Math.random() * (high - low + 1))}**`
    },
  ],
  [
    /^who (?:should |has to |must |gets to )?(?:pays?|cooks?|drives?|starts?|begins?|cleans?|goes? first|washes up|wash up)\b/i,
    ({ group, backend }) => {
      const members = backend.groups.membersWithoutAssistant(group)
      const users = members.map(({ userId }) => backend.groupMessages.userIn(group, userId))
      const { usernick, username } = randomItem(users)
      return `I pulled a name out of my hat: **${usernick ?? username}**! 🎩`
    },
  ],
  [/\btime (?:is it )?in ([\p{L} ]{3,30}?)(?: now| right now)?[?.!]*$/iu, (_, place) => formatTimeIn(place!)],
  [
    /^what(?:[’']?s| is)? (?:the )?time\b/i,
    (context) => `It’s **${formatNow(context, { timeStyle: 'short' })}**.`,
  ],
  [
    /^what(?:[’']?s| is)? (?:day|(?:the |today[’']?s )?date)\b/i,
    (context) => `Today is **${formatNow(context, { dateStyle: 'full' })}**.`,
  ],
  [
    /^(?:what(?:[’']?s| is) my name|who am i)\b/i,
    ({ question: { asker } }) => `You’re **${asker.usernick ?? asker.username}**, and I’d know you anywhere.`,
  ],
  [/^(?:summari[sz]e|sum up|catch me up|what did i miss|tl;?dr|what[’']?s the plan)/i, summarizeChat],
  [
    /^what (?:did|does|has) (\p{L}+) (?:just )?(?:say|said|write|written|think)/iu,
    (context, name) => lastMessageOf(context, name!),
  ],
  [/^(?:where|when|is|does|did|has|will|can|what)\b/i, suggestAskingMember],
  [/\b(?:poem|rhyme|haiku)\b(?: (?:for|about|on|to) (.+?))?[.?!]*$/i, (_, about) => writePoem(about)],
  [
    /^(?:how|what|will|is)\b.*\b(?:weather|rain|snow)\b|^weather\b/i,
    () => ({
      text: 'I can’t see out the window, so check your weather app. But I can make you **a plan** for sun and one for rain. Want me to?',
      expectedReplies: [{ pattern: yes, respond: () => ({ text: weatherPlans }) }],
    }),
  ],
  // "Pizza, pasta or sushi tonight?"
  [
    /^(?!(?:should|shall|do|does|is|are|can|would|which|what|who)\b)((?:[\p{L}\d’' -]{2,24}(?:,| or )){1,5}[\p{L}\d’' -]{2,24}?)(?: tonight| today| tomorrow| for (?:dinner|lunch))?\??$/iu,
    (_, list) => {
      if (!list!.includes(' or ')) return undefined
      const choice = randomItem(list!.split(/,? or |,/)).trim()
      return `**${choice.charAt(0).toUpperCase()}${choice.slice(1)}.** End of discussion. 😄`
    },
  ],
]

const weatherPlans =
  '- ☀️ **Sun**: lunch from the market, a swim somewhere close, and home when it gets dark\n- 🌧️ **Rain**: one museum, one long coffee, and a movie everybody brings a blanket for\n\nDecide at breakfast, and don’t look back.'

/** "Where is Ben?" */
function suggestAskingMember({
  backend,
  group,
  question: { asker, text },
}: ReplyContext): string | undefined {
  const names = backend.groups
    .membersWithoutAssistant(group)
    .filter(({ userId }) => userId !== asker.id)
    .map(({ userId }) => backend.groupMessages.userIn(group, userId))
    .map(({ usernick, username }) => usernick ?? username)
  const name = names.find((name) =>
    text
      .toLowerCase()
      .split(/[^\p{L}\p{N}]+/u)
      .includes(name.toLowerCase()),
  )
  return name && `Only **${name}** can answer that. Write *@${name}* to ask.`
}

export function quickAnswer(context: ReplyContext): AssistantReply | undefined {
  const { text, language } = context.question
  const result = calculate(text)
  if (result) return { text: language === 'en' ? `That’s **${result}**.` : `= **${result}**` }
  if (language !== 'en') return undefined
  for (const [pattern, answer] of quickAnswers) {
    const match = text.match(pattern)
    const reply = match && answer(context, ...match.slice(1))
    if (reply) return typeof reply === 'string' ? { text: reply } : reply
  }
  return undefined
}

/** Formats the current time in the asker's time zone. */
function formatNow({ backend, question }: ReplyContext, options: Intl.DateTimeFormatOptions): string {
  const timeZone = backend.accounts.byId(question.asker.id)?.timezone
  return new Date().toLocaleString('en-US', { ...options, timeZone })
}

function formatTimeIn(place: string): string | undefined {
  const name = place.trim().toLowerCase().replaceAll(' ', '_')
  const timeZone = Intl.supportedValuesOf('timeZone').find((zone) => zone.toLowerCase().endsWith(`/${name}`))
  if (!timeZone) return undefined
  const time = new Date().toLocaleString('en-US', {
    timeZone,
    weekday: 'long',
    hour: 'numeric',
    minute: '2-digit',
  })
  return `In ${place.trim()}, it’s **${time}**.`
}

/**
 * The latest message of each member by name, and the number of messages. Leaves out conversations with the assistant.
 */
function lastMessages({ backend, group }: ReplyContext): { lastByName: Map<string, string>; count: number } {
  const lastByName = new Map<string, string>()
  let count = 0
  for (const message of backend.messaging.allMessages()) {
    if (message.groupId !== group.imId || message.isRecalled) continue
    const {
      content,
      mention_users: mentions,
      message_type: type,
    } = backend.groupMessages.parsePayload(message)
    const sender = accountIdFromIm(message.from)
    const isForAssistant =
      group.type === GroupType.assistant ||
      sender === assistantId ||
      mentions?.some(({ id }) => id === assistantId)
    if (type === MessageType.system || isForAssistant || !content || content.startsWith('{')) continue
    count++
    const { usernick, username } = backend.groupMessages.userIn(group, sender)
    const name = usernick ?? username
    const text = content.replaceAll('\n', ' ')
    // Deleted first, so that the latest sender comes last.
    lastByName.delete(name)
    lastByName.set(name, text.length > 90 ? `${text.slice(0, 88).trimEnd()}…` : text)
  }
  return { lastByName, count }
}

function summarizeChat(context: ReplyContext): string {
  const { lastByName, count } = lastMessages(context)
  if (lastByName.size === 0) return 'There’s nothing to sum up yet: so far, everybody has only talked to me.'
  const lines = [...lastByName].map(([name, text]) => `- **${name}**: ${text}`)
  return `${count === 1 ? 'One message' : `${count} messages`} so far. Here’s where everybody stands:\n\n${lines.join('\n')}`
}

function lastMessageOf(context: ReplyContext, nameStart: string): string | undefined {
  const { lastByName } = lastMessages(context)
  const name = [...lastByName.keys()].find((name) => name.toLowerCase().startsWith(nameStart.toLowerCase()))
  return name && `The last thing **${name}** said: “${lastByName.get(name)}”`
}

const poems = [
  (about: string) =>
    `For **${about}**:\n\n*The day was long, the tea was hot,*  \n*we had a plan, and then forgot.*  \n*But ask me what I’d hate to miss:*  \n*the noise, the jokes, an hour like this.*`,
  (about: string) =>
    `**${about.charAt(0).toUpperCase() + about.slice(1)}**\n\n*Morning on the phone:*  \n*one small light, and then your name.*  \n*All the rest can wait.*`,
]

const writePoem = (about = 'this group', turn = 0): AssistantReply => ({
  text: poems[turn % poems.length]!(about),
  expectedReplies: [{ pattern: moreRequest, respond: () => writePoem(about, turn + 1) }],
})
