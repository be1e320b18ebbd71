import { type AssistantReply, extractAnswer } from './AssistantReply'
import { fulfillIntent } from './commands'
import type { AssistantState } from './makeProduct'
import type { Intent } from './parseIntent'
import type { ReplyContext } from './ReplyContext'

/** Posts a reply and handles the user's answer to it, or carries out an intent. */
export async function replyOrFulfillIntent(
  context: ReplyContext,
  state: AssistantState,
  reply: AssistantReply | Intent,
): Promise<void> {
  if ('kind' in reply) return fulfillIntent(context, state, reply)
  const { asker } = context.question
  const {
    text,
    followUpQuestion,
    expectedReplies = [],
    currentTopic,
    isTopicImplied = currentTopic !== undefined,
  } = reply
  await context.simulateThinking()
  await context.streamMessage(text.replaceAll('{name}', () => asker.usernick ?? asker.username))
  if (followUpQuestion) await context.streamMessage(followUpQuestion)
  const expected = expectedReplies.map(({ pattern, acceptsAnything, respond }) => ({
    pattern,
    acceptsAnything,
    run(next: ReplyContext) {
      const { text, language } = next.question
      return replyOrFulfillIntent(next, state, respond(extractAnswer(text), language))
    },
  }))
  state.expectedReplies.expect(context.question, expected, { currentTopic, isTopicImplied })
}
