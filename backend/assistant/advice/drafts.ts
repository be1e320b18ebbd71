/*
 * Turns a request for a letter or an invitation into a Markdown quote that is ready to send. Two
 * searches split the request into addressee and topic, and the manner then picks the template to
 * fill. Without a topic the answer asks for one, adds the reply to the request and drafts again.
 * With one, it offers changes of manner, each drafted from the same request.
 */
import type { Saying } from '../Saying'

type Manner = 'usual' | 'shorter' | 'formal' | 'funnier'

/**
 * These match the beginnings of words, so “funny” and “funnier” both reach `funnier`. The default
 * manner has no words here.
 */
const manners: [Manner, RegExp][] = [
  ['shorter', /\bshort/i],
  ['formal', /\b(?:formal|polite|serious)/i],
  ['funnier', /\b(?:funn|joke|light)/i],
]

/**
 * The bare `>` between lines makes them separate paragraphs of one quote. A line with its own
 * break has to bring the next `> ` itself, as the closings below do.
 */
const inQuote = (...lines: string[]) => lines.map((line) => `> ${line}`).join('\n>\n')

const letters: Record<Manner, (to: string, about: string) => string> = {
  usual: (to, about) =>
    inQuote(
      `Hi ${to},`,
      `I’m writing about **${about}**. Could you let me know how we can work this out, and by when?`,
      'Thanks so much,  \n> {name}',
    ),
  shorter: (to, about) =>
    inQuote(`Hi ${to}, quick question about **${about}**: can you call me this week? {name}`),
  formal: (to, about) =>
    inQuote(
      `Dear ${to},`,
      `I am writing regarding **${about}**. I would appreciate a reply within the next seven days.`,
      'Sincerely,  \n> {name}',
    ),
  funnier: (to, about) =>
    inQuote(
      `Hi ${to},`,
      `**${about}**, season two: still no happy ending. Want to write one together this week?`,
      'Hopefully yours,  \n> {name}',
    ),
}

const invitations: Record<Manner, (occasion: string) => string> = {
  usual: (occasion) =>
    inQuote(
      'Hi everybody,',
      `You’re invited to **${occasion}**. There’ll be food, music and no speeches. Just bring yourselves, and let me know if you can make it.`,
      'See you soon!  \n> {name}',
    ),
  shorter: (occasion) => inQuote(`**${occasion}**. You, me, cake. Are you in? {name}`),
  formal: (occasion) =>
    inQuote(
      'Dear friends,',
      `It is my pleasure to invite you to **${occasion}**. Please let me know if you can join us.`,
      'Warmly,  \n> {name}',
    ),
  funnier: (occasion) =>
    inQuote(`Wanted: people who eat cake. Reward: cake. Scene of the crime: **${occasion}**.`, '{name}'),
}

/**
 * Reads from the start of what `read` leaves over: “ to my boss about a raise” gives “boss”, and
 * the match stops before “ about”, which the search for the topic still needs.
 */
const addressee =
  /^ to (?:my |our |the )?([\p{L}’' ]+?)(?= (?:about|that|because|regarding|saying|for)\b|[?.!]*$)/iu

/** "Write a letter to my boss about a raise" */
function read(
  question: string,
  isInvitation: boolean,
): { to?: string | undefined; about?: string | undefined } {
  const rest = question.replace(
    /^.*\b(?:e?mails?|letters?|notes?|messages?|invitations?|invites?|texts?|write|draft)\b/i,
    '',
  )
  // One is invited to what it is about.
  const [whole = '', to] = isInvitation ? [] : (addressee.exec(rest) ?? [])
  // Skipping the addressee keeps its “to” from being read as the start of the topic.
  const about = /\b(?:about|that|because of|regarding|saying|for|to) (.+?)[?.!]*$/i.exec(
    rest.slice(whole.length),
  )?.[1]
  return { to, about }
}

/** A text to send, to whom and about what somebody says. */
export function draft(question: string, manner: Manner = 'usual'): Saying {
  const isInvitation = /\binvit/i.test(question)
  const { to, about } = read(question, isInvitation)
  // The reply “a raise” to “Write a letter to my boss” is read as “Write a letter to my boss about
  // a raise”. An empty reply leads to the same question again.
  if (!about) {
    const text = isInvitation ? 'Sure! What’s the occasion, and when is it?' : 'Sure! What’s it about?'
    return {
      text,
      next: [{ answer: (reply) => draft(reply ? `${question} about ${reply}` : question, manner) }],
    }
  }
  const text = isInvitation ? invitations[manner](about) : letters[manner](to ?? 'there', about)
  return {
    text,
    question: 'I can make it *shorter*, *more formal* or *funnier*.',
    next: manners.map(([other, words]) => ({ words, answer: () => draft(question, other) })),
  }
}
