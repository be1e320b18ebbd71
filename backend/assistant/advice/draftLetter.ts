import type { AssistantReply } from '../AssistantReply'

type Tone = 'usual' | 'shorter' | 'formal' | 'funnier'

const tonePatterns: [Tone, RegExp][] = [
  ['shorter', /\bshorter\b/i],
  ['formal', /\bformal\b/i],
  ['funnier', /\bfunnier\b/i],
]

const blockquote = (...lines: string[]) => lines.map((line) => `> ${line}`).join('\n>\n')

/** The subject is a heading, because it can be a thing or a whole sentence. */
const letterTemplates: Record<Tone, (subject: string) => string> = {
  usual: (subject) =>
    blockquote(
      subject,
      'Hi [name],',
      'Could you let me know how we can work this out, and by when?',
      'Thanks so much,  \n> {name}',
    ),
  shorter: (subject) => blockquote(subject, 'Hi [name], can you call me this week?', '{name}'),
  formal: (subject) =>
    blockquote(
      subject,
      'Dear [name],',
      'I am writing regarding the above. I would appreciate a reply within the next seven days.',
      'Sincerely,  \n> {name}',
    ),
  funnier: (subject) =>
    blockquote(
      `${subject}, season two`,
      'Hi [name],',
      'Still no happy ending. Want to write one together this week?',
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
  shorter: (occasion) => blockquote(`**${occasion}**. You, me, cake. Are you in?`, '{name}'),
  formal: (occasion) =>
    blockquote(
      'Dear friends,',
      `It is my pleasure to invite you to **${occasion}**. Please let me know if you can join us.`,
      'Warmly,  \n> {name}',
    ),
  funnier: (occasion) =>
    blockquote(`Wanted: people who eat cake. Reward: cake. Scene of the crime: **${occasion}**.`, '{name}'),
}

/** "Write a letter to my boss about a raise", "invite everybody to the party" */
const letterSubject = /\b(?:about|that|regarding|saying) (.+?)[?.!]*$/i
const occasionPattern = /\b(?:about|to|for) (.+?)[?.!]*$/i

/** Drafts a letter or an invitation. First asks what it is about, if the question doesn't say. */
export function draftLetter(question: string, tone: Tone = 'usual'): AssistantReply {
  const isInvitation = /\binvit/i.test(question)
  const [, about] = (isInvitation ? occasionPattern : letterSubject).exec(question) ?? []
  if (!about) {
    const text = isInvitation ? 'Sure! What’s the occasion, and when is it?' : 'Sure! What’s it about?'
    return {
      text,
      expectedReplies: [
        { respond: (reply) => draftLetter(reply ? `${question} about ${reply}` : question, tone) },
      ],
    }
  }
  const subject = `**${about.charAt(0).toUpperCase()}${about.slice(1)}**`
  const text = isInvitation ? invitationTemplates[tone](about) : letterTemplates[tone](subject)
  return {
    text,
    followUpQuestion: 'I can make it *shorter*, *more formal* or *funnier*.',
    expectedReplies: tonePatterns.map(([newTone, pattern]) => ({
      pattern,
      respond: () => draftLetter(question, newTone),
    })),
  }
}
