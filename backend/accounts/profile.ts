/*
 * Serves the routes with which signed-in people read, change and delete their own record. Each
 * handler finds the account through backend.userOf, so no route takes an id from the client.
 * Changes are saved as a copy of the whole account with the new fields laid over it.
 */
import type { Backend } from '../Backend'
import { objectOf, text } from '../schemas'
import type { Account } from './Accounts'

const genders = ['Male', 'Female', 'Non-binary']
/** What is kept under a person's id besides the account, and goes with it. */
const personalRecords = ['gameProfiles', 'places', 'relationships']

/** A person's own record: reading it, changing it, and deleting the account. */
export function profileRoutes(backend: Backend): void {
  const { app, accounts, store } = backend
  const gameProfiles = store.collection<{ createdAt: string }>('gameProfiles')

  app.get('/api/auth/me', async (request) => userRecord(backend.userOf(request)))

  app.delete('/api/auth/me', async (request) => {
    // The id is taken first, because everything after it deletes by that id.
    const { id } = backend.userOf(request)
    for (const name of personalRecords) store.collection(name).delete(id)
    backend.groups.removePerson(id)
    accounts.delete(id)
    return { success: true }
  })

  // The pattern demands at least one character that isn't whitespace, so "" and "   " fail
  // validation before the handler runs. The name is saved as sent, with any spaces around it.
  app.post<{ Body: { new_name: string } }>(
    '/api/auth/update_user_name',
    { schema: { body: objectOf({ new_name: { ...text, pattern: '\\S' } }) } },
    async (request) => {
      accounts.save({ ...backend.userOf(request), username: request.body.new_name })
      return { success: true }
    },
  )

  // The enum has to list null as well, since nullable alone doesn't let null through an enum.
  app.post<{ Body: { birth_date?: string | null; gender?: string | null } }>(
    '/api/auth/update_user_info',
    {
      schema: {
        body: {
          type: 'object',
          properties: {
            birth_date: { type: 'string', nullable: true, format: 'date' },
            gender: { type: 'string', nullable: true, enum: [...genders, null] },
          },
        },
      },
    },
    async (request) => {
      const account = backend.userOf(request)
      // Null and a missing field both keep the stored value: a body with only a birth date leaves
      // the gender as it was.
      accounts.save({
        ...account,
        birthDate: request.body.birth_date ?? account.birthDate,
        gender: request.body.gender ?? account.gender,
      })
      return { success: true }
    },
  )

  /** The app asks more than once. */
  app.post('/api/group_chat/initialize_user_game_profile', async (request) => {
    const { id } = backend.userOf(request)
    // Repeated calls keep the first createdAt.
    if (!gameProfiles.get(id)) gameProfiles.put(id, { createdAt: new Date().toISOString() })
    return { success: true }
  })
}

/**
 * Turns the account into the snake_case form of the API. Optional fields become null, because JSON
 * would drop undefined ones.
 */
const userRecord = (account: Account) => ({
  id: account.id,
  username: account.username,
  email: account.email,
  user_phone: account.phone ?? null,
  avatar_url: account.avatarUrl,
  is_active: true,
  created_at: account.createdAt,
  auth_type: 'email',
  authentication: true,
  registration_credential: account.email,
  stealth: false,
  birth_date: account.birthDate ?? null,
  gender: account.gender ?? null,
})
