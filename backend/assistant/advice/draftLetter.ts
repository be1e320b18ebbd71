import type { AssistantReply } from '../AssistantReply'

type Tone = 'usual' | 'shorter' | 'formal' | 'funnier'

const tonePatterns: [Tone, RegExp][] = [
  ['shorter', /\bshorter\b/i],
  ['formal', /\bformal\b/i],
  ['funnier', /\bfunnier\b/i],
]

const blockquote = (...lines: string[]) => lines.map((line) => `> ${line}`).join('\n>\n')

const letterTemplates: Record<Tone, (opening: string) => string> = {
  usual: (opening) => blockquote('Hi [name],', opening, 'Thanks so much,  \n> {name}'),
  shorter: (opening) => blockquote('Hi [name],', opening, '{name}'),
  formal: (opening) =>
    blockquote('Dear [name],', opening, 'I look forward to your reply.', 'Sincerely,  \n> {name}'),
  funnier: (opening) =>
    blockquote('Hi [name],', 'Please read this in the voice of a movie trailer.', opening, '{name}'),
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

/** "Write a letter to my boss about a raise" */
const subjectPattern = /\b(about|that|regarding|saying) (.+?)[?.!]*$/im
/** "Write an invitation to the party" */
const occasionPattern = /\b(about|to|for) (.+?)[?.!]*$/im

/** Drafts a letter or an invitation. First asks what it is about, if the question doesn't say. */
export function draftLetter(question: string, tone: Tone = 'usual'): AssistantReply {
  const isInvitation = /\binvit/i.test(question)
  const [, preposition = '', about] = (isInvitation ? occasionPattern : subjectPattern).exec(question) ?? []
  if (!about) {
    const text = isInvitation ? 'Sure! What’s the occasion, and when is it?' : 'Sure! What’s it about?'
    return {
      text,
      expectedReplies: [
        { respond: (reply) => draftLetter(reply ? `${question} about ${reply}` : question, tone) },
      ],
    }
  }
  const isStatement = /that|saying/i.test(preposition)
  const opening = isStatement
    ? `I wanted to let you know that **${about}**.`
    : `I’m writing about **${about}**. Could you let me know how we can work this out, and by when?`
  const text = isInvitation ? invitationTemplates[tone](about) : letterTemplates[tone](opening)
  return {
    text,
    followUpQuestion: 'I can make it *shorter*, *more formal* or *funnier*.',
    expectedReplies: tonePatterns.map(([newTone, pattern]) => ({
      pattern,
      respond: () => draftLetter(question, newTone),
    })),
  }
}
