import type { AssistantReply } from '../AssistantReply'
import { type Language, translate, translationsFor } from '../languages/translations'
import { isQuestion, trimPhrases } from '../languages/wordLists'

/** Says that this is a demo, and what it can do. After a question, offers to search. */
export function generalAnswer(message: string, language: Language): AssistantReply {
  const text = translationsFor(language).answers.anythingElse
  if (!isQuestion(message, language)) return { text }
  const topic = trimPhrases(message, language, ['hello', 'filler'])
  return {
    text,
    followUpQuestion: translate(language, 'offerSearch'),
    expectedReplies: [{ pattern: 'yes', respond: () => ({ kind: 'search', topic }) }],
    currentTopic: topic,
  }
}
