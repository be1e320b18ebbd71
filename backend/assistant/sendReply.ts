import { type AssistantReply, stripReplyFiller } from './AssistantReply'
import { fulfillIntent } from './commands'
import type { AssistantState } from './makeProduct'
import type { Intent } from './parseIntent'
import type { ReplyContext } from './ReplyContext'

/** Says it, and takes up what is answered. A wish is fulfilled. */
export async function sendReply(
  scene: ReplyContext,
  workshop: AssistantState,
  saying: AssistantReply | Intent,
): Promise<void> {
  if ('kind' in saying) return fulfillIntent(scene, workshop, saying)
  const { asker } = scene.question
  const {
    text,
    followUpQuestion,
    expectedReplies = [],
    currentTopic,
    isTopicImplied = currentTopic !== undefined,
  } = saying
  await scene.showThinking()
  await scene.streamMessage(text.replaceAll('{name}', () => asker.usernick ?? asker.username))
  if (followUpQuestion) await scene.streamMessage(followUpQuestion)
  const expected = expectedReplies.map(({ pattern, acceptsAnything, respond }) => ({
    pattern,
    acceptsAnything,
    run(then: ReplyContext) {
      const { text, language } = then.question
      return sendReply(then, workshop, respond(stripReplyFiller(text), language))
    },
  }))
  workshop.expectedReplies.expect(scene.question, expected, currentTopic, isTopicImplied)
}
