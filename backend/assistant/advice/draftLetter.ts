import type { AssistantReply } from '../AssistantReply'

type Tone = 'usual' | 'shorter' | 'formal' | 'funnier'

const tonePatterns: [Tone, RegExp][] = [
  ['shorter', /\bshort/i],
  ['formal', /\b(?:formal|polite|serious)/i],
  ['funnier', /\b(?:funn|joke|light)/i],
]

const blockquote = (...lines: string[]) => lines.map((line) => `> ${line}`).join('\n>\n')

const letterTemplates: Record<Tone, (to: string, about: string) => string> = {
  usual: (to, about) =>
    blockquote(
      `Hi ${to},`,
      `I’m writing about **${about}**. Could you let me know how we can work this out, and by when?`,
      'Thanks so much,  \n> {name}',
    ),
  shorter: (to, about) =>
    blockquote(`Hi ${to}, quick question about **${about}**: can you call me this week? {name}`),
  formal: (to, about) =>
    blockquote(
      `Dear ${to},`,
      `I am writing regarding **${about}**. I would appreciate a reply within the next seven days.`,
      'Sincerely,  \n> {name}',
    ),
  funnier: (to, about) =>
    blockquote(
      `Hi ${to},`,
      `**${about}**, season two: still no happy ending. Want to write one together this week?`,
      'Hopefully yours,  \n> {name}',
    ),
}

const invitationTemplates: Record<Tone, (occasion: string) => string> = {
  usual: (occasion) =>
    blockquote(
      'Hi everybody,',
      `You’re invited to **${occasion}**. There’ll be food, music and no speeches. Just bring yourselves, and let me know if you can make it.`,
      'See you soon!  \n> {name}',
    ),
  shorter: (occasion) => blockquote(`**${occasion}**. You, me, cake. Are you in? {name}`),
  formal: (occasion) =>
    blockquote(
      'Dear friends,',
      `It is my pleasure to invite you to **${occasion}**. Please let me know if you can join us.`,
      'Warmly,  \n> {name}',
    ),
  funnier: (occasion) =>
    blockquote(`Wanted: people who eat cake. Reward: cake. Scene of the crime: **${occasion}**.`, '{name}'),
}

const recipientPattern =
  /^ to (?:my |our |the )?([\p{L}’' ]+?)(?= (?:about|that|because|regarding|saying|for)\b|[?.!]*$)/iu

/** "Write a letter to my boss about a raise" */
function parseDraftRequest(
  question: string,
  isInvitation: boolean,
): { to?: string | undefined; about?: string | undefined } {
  const details = question.replace(
    /^.*\b(?:e?mails?|letters?|notes?|messages?|invitations?|invites?|texts?|write|draft)\b/i,
    '',
  )
  // In an invitation, the occasion follows "to", not the recipient.
  const [recipientPart = '', to] = isInvitation ? [] : (recipientPattern.exec(details) ?? [])
  const about = /\b(?:about|that|because of|regarding|saying|for|to) (.+?)[?.!]*$/i.exec(
    details.slice(recipientPart.length),
  )?.[1]
  return { to, about }
}

/** Drafts a letter or an invitation. First asks what it is about, if the question doesn't say. */
export function draftLetter(question: string, tone: Tone = 'usual'): AssistantReply {
  const isInvitation = /\binvit/i.test(question)
  const { to, about } = parseDraftRequest(question, isInvitation)
  if (!about) {
    const text = isInvitation ? 'Sure! What’s the occasion, and when is it?' : 'Sure! What’s it about?'
    return {
      text,
      expectedReplies: [
        { respond: (reply) => draftLetter(reply ? `${question} about ${reply}` : question, tone) },
      ],
    }
  }
  const text = isInvitation ? invitationTemplates[tone](about) : letterTemplates[tone](to ?? 'there', about)
  return {
    text,
    followUpQuestion: 'I can make it *shorter*, *more formal* or *funnier*.',
    expectedReplies: tonePatterns.map(([newTone, pattern]) => ({
      pattern,
      respond: () => draftLetter(question, newTone),
    })),
  }
}
