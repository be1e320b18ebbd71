import { assistantId } from '../groups/Groups'
import { MessageType } from '../groups/MessagePayload'
import { accountId } from '../messaging/credentials'
import { calculate } from './calculate'
import type { Scene } from './Scene'

type Answer = (scene: Scene, ...captured: string[]) => string | undefined

const pick = <T>(list: readonly T[]): T => list[Math.floor(Math.random() * list.length)]!

/** What can be answered without knowing the world. */
const answers: [words: RegExp, answer: Answer][] = [
  [/^(?:no|nope|not now|nothing|forget it)[.!]*$/i, () => 'All right. I am here when you need me.'],
  [/\b(?:flip|toss)\b.*\bcoin\b|^heads or tails/i, () => `🪙 **${pick(['Heads', 'Tails'])}!**`],
  [/\broll\b.*\b(?:dice|die)\b/i, () => `🎲 **${pick([1, 2, 3, 4, 5, 6])}**`],
  [
    /\bnumber (?:between|from) (\d+) (?:and|to) (\d+)/i,
    (_, low, high) =>
      `**${Number(low) + Math.floor(Math.random() * (Math.abs(Number(high) - Number(low)) + 1))}**`,
  ],
  [
    /^who (?:should|has to|must|gets to|is going to|will|pays|does|brings|starts|drives|cooks)\b/i,
    ({ group, backend }) => {
      const names = group.members.map(({ userId }) => backend.groupMessages.person(group, userId))
      const { usernick, username } = pick(names)
      return `I have drawn a name: **${usernick ?? username}**! 🎩`
    },
  ],
  [/\btime (?:is it )?in ([\p{L} ]{3,30}?)(?: now| right now)?[?.!]*$/iu, (_, place) => timeIn(place!)],
  [/^(?:summari[sz]e|sum up|catch me up|what did i miss|tl;?dr)/i, summarise],
  [/\b(?:poem|rhyme|haiku)\b(?: (?:for|about|on|to) (.+?))?[.?!]*$/i, (_, about) => poem(about)],
  [
    /\bweather\b/i,
    () =>
      'I can’t look out of the window, so better ask the weather service. What I can do: a plan for sun **and** one for rain. Shall I?',
  ],
  [
    /^([\p{L}\d’' -]{2,24}) or ([\p{L}\d’' -]{2,24}?)(?: tonight| today| tomorrow| for (?:dinner|lunch))?\?$/iu,
    (_, ...two) => `**${pick(two).replace(/^./, (letter) => letter.toUpperCase())}.** No discussion. 😄`,
  ],
]

export function quickAnswer(scene: Scene): string | undefined {
  const { text, language } = scene.question
  const sum = calculate(text)
  if (sum) return `That makes **${sum}**.`
  if (language !== 'en') return undefined
  for (const [words, answer] of answers) {
    const match = text.match(words)
    const said = match && answer(scene, ...match.slice(1))
    if (said) return said
  }
  return undefined
}

function timeIn(place: string): string | undefined {
  const name = place.trim().toLowerCase().replaceAll(' ', '_')
  const timeZone = Intl.supportedValuesOf('timeZone').find((zone) => zone.toLowerCase().endsWith(`/${name}`))
  if (!timeZone) return undefined
  const time = new Date().toLocaleString('en-GB', {
    timeZone,
    weekday: 'long',
    hour: '2-digit',
    minute: '2-digit',
  })
  return `In ${place.trim()} it is **${time}**.`
}

/** What each of the others wrote last. */
function summarise({ backend, group }: Scene): string | undefined {
  const last = new Map<string, string>()
  let count = 0
  for (const message of backend.messaging.allMessages()) {
    const { content, mention_users: mentions, message_type: type } = backend.groupMessages.read(message)
    const sender = accountId(message.from)
    const isTalk = message.groupId === group.imId && !message.isRecalled && type !== MessageType.system
    const isForAssistant = sender === assistantId || mentions?.some(({ id }) => id === assistantId)
    if (!isTalk || isForAssistant || !content || content.startsWith('{')) continue
    count++
    last.delete(sender)
    last.set(sender, content.length > 90 ? `${content.slice(0, 88).trimEnd()}…` : content)
  }
  if (last.size === 0) return undefined
  const lines = [...last].map(([userId, text]) => {
    const { usernick, username } = backend.groupMessages.person(group, userId)
    return `- **${usernick ?? username}**: ${text.replaceAll('\n', ' ')}`
  })
  return `${count} messages so far. Where everybody stands:\n\n${lines.join('\n')}`
}

const poem = (about = 'this group') =>
  pick([
    `For **${about}**:\n\n*The day was long, the tea was hot,*  \n*we had a plan, and then forgot.*  \n*But ask me what I would not miss:*  \n*the noise, the jokes, an hour like this.*`,
    `**${about.charAt(0).toUpperCase() + about.slice(1)}**\n\n*Morning on the phone:*  \n*one small light, and then your name.*  \n*All the rest can wait.*`,
  ])
