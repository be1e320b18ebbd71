import { object, recordOf, required, strictly, text } from '../../src/core/json/Codec'
import type { Backend } from '../Backend'
import { Refusal } from '../Refusal'
import { requireLocalRequest } from '../requireLocalRequest'

const AppEvent = strictly(recordOf({ service: required(text), name: required(text), details: object }))

const maxEvents = 1000

/** In place of the services that gather events and crashes: keeps the newest for whoever looks, tests above all. */
export function eventsRoutes({ app }: Backend): void {
  /** As texts: of a text it is known how much memory it takes. */
  let events: string[] = []

  app.post('/dev/events', { bodyLimit: 64 * 1024 }, async ({ body }, reply) => {
    const event = AppEvent.read(body)
    if (!event) throw new Refusal(400, 'This isn’t a valid event.')
    events = [...events.slice(1 - maxEvents), JSON.stringify(event)]
    return reply.status(204).send()
  })

  app.get('/dev/events', async (request) => {
    requireLocalRequest(request)
    return events.map((event) => JSON.parse(event))
  })
}
