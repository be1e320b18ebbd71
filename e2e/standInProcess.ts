import type { FastifyInstance } from 'fastify'
import { serveFolder } from '../backend/serveFolder'

/** What `StandIn` tells this process: to serve a back end with this data, in place of the one before. */
export interface Wanted {
  folder: string
  port: number
}

let before: FastifyInstance | undefined

process.on('message', async ({ folder, port }: Wanted) => {
  await before?.close()
  const { app, address } = await serveFolder(folder, port)
  before = app
  process.send!(address)
})
// Nobody is left who could ask.
process.once('disconnect', () => process.exit())
