/*
 * Registers two POST routes on the backend's app: one checks submitted file URLs against the
 * stored files, the other records feedback on a conversation. The body schemas bound the input
 * before a handler runs, and both handlers call `backend.userOf` before they use the body's
 * values.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../Backend'
import { objectOf, text } from '../schemas'

const address = { type: 'string', maxLength: 2000 } as const

interface Uploaded {
  file_url: string
  file_title: string
  mime_type: string
  size: number
}

/** What the back end knows about files that are already here. */
export function chatFileRoutes(backend: Backend): void {
  const { app, store, files } = backend
  const feedback = store.collection<{ userId: string; conversationId: string; type: string }>('feedback')

  app.post<{ Body: { files: Uploaded[] } }>(
    '/api/file/process/chat',
    {
      schema: {
        body: objectOf({
          files: {
            type: 'array',
            maxItems: 50,
            items: objectOf({
              file_url: address,
              file_title: { ...text, maxLength: 1000 },
              mime_type: text,
              size: { type: 'integer', minimum: 0 },
            }),
          },
        }),
      },
    },
    async (request) => {
      backend.userOf(request)
      // Only the URL decides the result; title, type and size are validated but not used. The id
      // isn't stored, so the same URL gets a different `doc_id` next time.
      return request.body.files.map(({ file_url }) => ({
        file_url,
        doc_id: files.byPath(file_url) ? randomUUID() : null,
      }))
    },
  )

  app.post<{ Body: { conversation_id: string; feedback_type: string } }>(
    '/api/feedback/',
    { schema: { body: objectOf({ conversation_id: text, feedback_type: text }) } },
    async (request) => {
      const { conversation_id, feedback_type } = request.body
      const { id: userId } = backend.userOf(request)
      // The random key makes repeated feedback add a record instead of replacing one.
      feedback.put(randomUUID(), { userId, conversationId: conversation_id, type: feedback_type })
      return { success: true }
    },
  )
}
