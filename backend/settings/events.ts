import type { Backend } from '../Backend'
import { onlyHere } from '../onlyHere'
import { objectOf, text } from '../schemas'

interface AppEvent {
  service: string
  name: string
  details?: object
}

const most = 1000

/** In place of the services that gather events and crashes: keeps the newest for whoever looks, tests above all. */
export function eventsRoutes({ app }: Backend): void {
  let events: AppEvent[] = []

  app.post<{ Body: AppEvent }>(
    '/dev/events',
    {
      bodyLimit: 64 * 1024,
      schema: {
        body: objectOf({ service: text, name: { type: 'string' } }),
      },
    },
    async ({ body }, reply) => {
      events = [...events.slice(1 - most), body]
      return reply.status(204).send()
    },
  )

  app.get('/dev/events', async ({ ip }) => {
    onlyHere(ip)
    return events
  })
}
