import type { Backend } from '../Backend'
import { objectOf, text } from '../schemas'

/** What the home page asks for beside the groups. Nobody has tasks, results from templates or plans here yet. */
export function homePageRoutes(backend: Backend): void {
  const { app } = backend

  app.get<{ Querystring: { is_favoured: '0' | '1'; skip: string; limit: string } }>(
    '/api/conversations',
    async (request) => {
      backend.userOf(request)
      return []
    },
  )

  /** A draft that is missing from the answer is unknown, and the app forgets it. */
  app.post<{ Body: { draft_ids: string[] } }>(
    '/api/aigc/template/drafts/status',
    { schema: { body: objectOf({ draft_ids: { type: 'array', items: text, maxItems: 1000 } }) } },
    async (request) => {
      backend.userOf(request)
      return { success: true, data: {} }
    },
  )

  app.get('/api/membership/image/background', async (request) => {
    backend.userOf(request)
    return { url: null, getplus: null }
  })

  app.get('/api/group_chat_v2/create_default_game', async (request) => {
    backend.userOf(request)
    return { success: false, message: 'There are no games yet.' }
  })
}
