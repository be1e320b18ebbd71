/*
 * Registers one route that reads a person's features and two that store the time zone and place
 * the app reports. Each handler first finds the person through the request. The time zone is saved
 * within the account, the place in a collection of its own under the person's id.
 */
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { objectOf, text } from '../schemas'

const features = ['audio_chat', 'ai_chat_v2', 'ppt_generation', 'group_chat']

/** What the back end knows about a person besides the profile: features, time zone, place. */
export function personSettingsRoutes(backend: Backend): void {
  const { app, accounts, store } = backend
  const places = store.collection<{ latitude: number; longitude: number }>('places')

  app.get('/api/feature/access', async (request) => {
    const { id, createdAt } = backend.userOf(request)
    return {
      features: features.map((code) => ({
        feature_code: code,
        feature_name: code,
        expires_at: null,
        granted_at: createdAt,
        granted_by: null,
      })),
      total: features.length,
      user_id: id,
    }
  })

  app.post<{ Body: { timezone: string } }>(
    '/api/set_timezone',
    { schema: { body: objectOf({ timezone: text }) } },
    async (request) => {
      const account = backend.userOf(request)
      const { timezone } = request.body
      // The schema can only tell that this is text, so the name itself is checked here, before
      // anything is saved.
      if (!isTimeZone(timezone)) throw new Refusal(400, `There is no time zone called ${timezone}.`)
      // The account is saved as a whole, so the copy has to carry all its other fields along.
      accounts.save({ ...account, timezone })
      return { success: true }
    },
  )

  // Fastify checks the body against the schema before it calls the handler, so a latitude of 91 is
  // never stored. A stealth flag may be sent, but only the two coordinates are kept.
  app.post<{ Body: { latitude: number; longitude: number } }>(
    '/api/auth/set_user_location_nearby',
    {
      schema: {
        body: objectOf({
          latitude: { type: 'number', minimum: -90, maximum: 90 },
          longitude: { type: 'number', minimum: -180, maximum: 180 },
          stealth: { type: 'boolean' },
        }),
      },
    },
    async (request) => {
      const { latitude, longitude } = request.body
      places.put(backend.userOf(request).id, { latitude, longitude })
      return { success: true }
    },
  )
}

function isTimeZone(name: string): boolean {
  try {
    Intl.DateTimeFormat('en', { timeZone: name })
    return true
  } catch {
    return false
  }
}
