import { markdownToPreview } from '../../src/core/format/markdownToPreview'
import { GroupType } from '../../src/model/group/GroupExtension'
import { assistantId } from '../groups/Groups'
import { MessageType } from '../groups/MessagePayload'
import { accountIdFromIm } from '../messaging/imUserId'
import type { AssistantReply } from './AssistantReply'
import { calculate } from './calculate'
import { escapeMarkdown } from './escapeMarkdown'
import { trimPhrases } from './languages/wordLists'
import type { ReplyContext } from './ReplyContext'

type Answer = (context: ReplyContext, ...captured: string[]) => string | AssistantReply | undefined

const randomItem = <T>(list: readonly T[]): T => list[Math.floor(Math.random() * list.length)]!

/** Answers that take no knowledge of the world. */
const quickAnswers: [pattern: RegExp, answer: Answer][] = [
  [/^roll (?:(?:a|the|two|some) )?(?:dice|die)\b/i, () => `🎲 **${randomItem([1, 2, 3, 4, 5, 6])}**`],
  [
    /\bnumber (?:between|from) (\d+) (?:and|to) (\d+)/i,
    (_, from, to) => {
      const low = Math.min(Number(from), Number(to))
      const high = Math.max(Number(from), Number(to))
      return `**${low + Math.floor(Math.random() * (high - low + 1))}**`
    },
  ],
  [/\btime (?:is it )?in ([\p{L} ]{3,30}?)(?: now| right now)?[?.!]*$/iu, (_, place) => formatTimeIn(place!)],
  [
    /^what(?:[’']?s| is)? (?:the )?time(?: is it)?(?: (?:right )?now)?$/i,
    (context) => `It’s **${formatNow(context, { timeStyle: 'short' })}**.`,
  ],
  [
    /^what(?:[’']?s| is)? (?:day|(?:the |today[’']?s )?date)(?: is it)?(?: today)?$/i,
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
  [
    /^(?:how|what|will|is)\b.*\b(?:weather|rain|snow)\b|^weather\b/i,
    () => ({
      text: 'I can’t see out the window, so check your weather app. But I can make you **a plan** for sun and one for rain. Want me to?',
      expectedReplies: [{ pattern: 'yes', respond: () => ({ text: weatherPlans }) }],
    }),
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
  const result = calculate(text, language)
  if (result) return { text: language === 'en' ? `That’s **${result}**.` : `= **${result}**` }
  if (language !== 'en') return undefined
  const question = trimPhrases(text, language, ['hello', 'filler'])
  for (const [pattern, answer] of quickAnswers) {
    const match = question.match(pattern)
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

interface Quote {
  name: string
  text: string
  /** `MessagePayload.id`s of the message and of those that it quotes itself. */
  ids: string[]
}

/** The latest message of each member, and the number of messages. Leaves out conversations with the assistant. */
function lastMessages({ backend, group }: ReplyContext): { quotes: Quote[]; count: number } {
  const lastByName = new Map<string, Quote>()
  let count = 0
  for (const message of backend.messaging.allMessages()) {
    if (message.groupId !== group.imId || message.isRecalled) continue
    const {
      id,
      assistant_action_type: action,
      content,
      mention_users: mentions,
      message_type: type,
      quoted_message_ids: quotedIds = [],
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
    // Only forwarded answers of the assistant have an action type, and contain Markdown.
    const text = action === undefined ? content.replaceAll('\n', ' ') : markdownToPreview(content)
    // Deleted first, so that the latest sender comes last.
    lastByName.delete(name)
    lastByName.set(name, {
      name,
      text: text.length > 90 ? `${text.slice(0, 88).trimEnd()}…` : text,
      ids: [id!, ...quotedIds],
    })
  }
  return { quotes: [...lastByName.values()], count }
}

const maxQuotesInSummary = 10

function summarizeChat(context: ReplyContext): string | AssistantReply {
  const { quotes, count } = lastMessages(context)
  if (count === 0) return 'There’s nothing to sum up yet: so far, everybody has only talked to me.'
  const latestQuotes = quotes.slice(-maxQuotesInSummary)
  const lines = latestQuotes.map(({ name, text }) => `- **${escapeMarkdown(name)}**: ${escapeMarkdown(text)}`)
  return {
    text: `${count === 1 ? 'One message' : `${count} messages`} so far. Here’s where everybody stands:\n\n${lines.join('\n')}`,
    quotedMessageIds: latestQuotes.flatMap(({ ids }) => ids),
  }
}

function lastMessageOf(context: ReplyContext, nameStart: string): AssistantReply | undefined {
  const { quotes } = lastMessages(context)
  const quote = quotes.find(({ name }) => name.toLowerCase().startsWith(nameStart.toLowerCase()))
  return (
    quote && {
      text: `The last thing **${escapeMarkdown(quote.name)}** said: “${escapeMarkdown(quote.text)}”`,
      quotedMessageIds: quote.ids,
    }
  )
}
