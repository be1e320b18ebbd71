/*
 * Puts the topic of a question into one of two poems. Asking for more keeps the question and
 * raises the turn, so the poems alternate.
 */
import type { AssistantReply } from '../AssistantReply'

const poems = [
  (about: string) =>
    `For **${about}**:\n\n*The day was long, the tea was hot,*  \n*we had a plan, and then forgot.*  \n*But ask me what I’d hate to miss:*  \n*the noise, the jokes, an hour like this.*`,
  (about: string) =>
    `**${about.charAt(0).toUpperCase() + about.slice(1)}**\n\n*Morning on the phone:*  \n*one small light, and then your name.*  \n*All the rest can wait.*`,
]

export function writePoem(question: string, turn = 0): AssistantReply {
  // “Write a poem about our garden!” gives “our garden”. A question without a topic gets the
  // default.
  const [, about = 'this group'] = /\b(?:for|about|on|to) (.+?)[.?!]*$/i.exec(question) ?? []
  return {
    text: poems[turn % poems.length]!(about),
    expectedReplies: [{ pattern: 'more', respond: () => writePoem(question, turn + 1) }],
  }
}
