import { object, recordOf, required, strictly, text } from '../../src/core/json/Codec'
import type { Backend } from '../Backend'
import { HttpError } from '../HttpError'
import { requireLocalRequest } from '../requireLocalRequest'

const AppEvent = strictly(recordOf({ service: required(text), name: required(text), details: object }))

const maxEvents = 1000

/** Fake service for analytics events and crash reports. Keeps the latest ones, mainly for tests. */
export function fakeTelemetryRoutes({ app }: Backend): void {
  /** As JSON, because the length of a string shows how much memory it uses. */
  let events: string[] = []

  app.post('/dev/events', { bodyLimit: 64 * 1024 }, async ({ body }, reply) => {
    const event = AppEvent.read(body)
    if (!event) throw new HttpError(400, 'This isn’t a valid event.')
    events = [...events.slice(1 - maxEvents), JSON.stringify(event)]
    return reply.status(204).send()
  })

  app.get('/dev/events', async (request) => {
    requireLocalRequest(request)
    return events.map((event) => JSON.parse(event))
  })
}
