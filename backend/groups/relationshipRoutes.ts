/*
 * Lists the people a user has a relationship with, and adds or renames one of them. Both routes
 * take the acting user from the request through `backend.userOf`, never from the body, and share
 * the `relationships` store.
 */
import type { Backend } from '../Backend'
import { objectOf, text } from '../schemas'

const integer = { type: 'integer' } as const

export function relationshipRoutes(backend: Backend): void {
  const { app, accounts, relationships } = backend

  app.post('/api/group_chat/get_user_relationship', async (request) => {
    const rows = relationships.of(backend.userOf(request).id)
    return {
      success: true,
      message: '',
      data: rows.map(([userId, { remarkName, type }]) => ({
        user_id: userId,
        remark_name: remarkName,
        relationship_type: type,
      })),
    }
  })

  app.post<{ Body: { target_user_id: string; remark_name?: string; is_toWay?: boolean } }>(
    '/api/group_chat/set_user_relationship',
    {
      schema: {
        body: {
          ...objectOf({ target_user_id: text, relationship_type: integer, option_type: integer }),
          properties: {
            target_user_id: text,
            relationship_type: integer,
            option_type: integer,
            friend_source: integer,
            remark_name: text,
            is_toWay: { type: 'boolean' },
          },
        },
      },
    },
    async (request) => {
      const { id } = backend.userOf(request)
      const { target_user_id: targetId, remark_name: name = '', is_toWay: isMutual } = request.body
      const target = accounts.byId(targetId)
      // Read before `set`, because `is_friend` in the reply describes the state before this
      // request.
      const wasFriend = relationships.has(id, targetId)
      // Unknown targets and the user's own id are never stored.
      if (target && targetId !== id) {
        relationships.set(id, targetId, name)
        // The other direction gets an empty remark, since the name is what this user calls the
        // target.
        if (isMutual) relationships.set(targetId, id, '')
      }
      // An unknown target is reported in a normal reply, with empty strings for its details.
      return {
        success: target !== undefined,
        message: target ? '' : 'This person has no account any more.',
        data: {
          is_friend: wasFriend,
          target_user_is_exist: target !== undefined,
          target_user_auth_type: target ? 'email' : '',
          target_user_registration_credential: target?.email ?? '',
        },
      }
    },
  )
}
