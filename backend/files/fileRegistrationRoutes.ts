/*
 * Answers the file registration and feedback endpoints that the app's own source defines, with
 * `serve` connecting each definition to its handler. Stored files get a random document id and
 * others null, in the order sent, while feedback goes into a store collection.
 */
import { randomUUID } from 'node:crypto'
import { dislikeAnswer } from '../../src/model/answer/feedbackEndpoints'
import { registerFiles } from '../../src/model/message/fileEndpoints'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { serve } from '../serve'

export function fileRegistrationRoutes(backend: Backend): void {
  const { store, files } = backend
  const feedback = store.collection<{ userId: string; conversationId: string; type: string }>('feedback')

  serve(backend, registerFiles, ({ files: uploaded }) =>
    uploaded.map(({ file_url }) => ({ file_url, doc_id: files.byPath(file_url) ? randomUUID() : null })),
  )

  serve(backend, dislikeAnswer, ({ conversation_id, feedback_type }, { id: userId }) => {
    // These lengths bound the key and the record: 100 characters pass, 101 are rejected.
    if (conversation_id.length > 100 || feedback_type.length > 100)
      throw new HttpError(400, 'This isn’t valid feedback.')
    // Replaces earlier feedback of this user on the same conversation.
    feedback.put(`${userId} ${conversation_id}`, {
      userId,
      conversationId: conversation_id,
      type: feedback_type,
    })
    return { success: true }
  })
}
