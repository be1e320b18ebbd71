import type { FastifyInstance } from 'fastify'
import { startBackend } from '../backend/startBackend'

/** What `StandIn` tells this process: to serve a back end with this data, in place of the one before. */
export interface ServeOptions {
  folder: string
  port: number
}

let runningApp: FastifyInstance | undefined

process.on('message', async ({ folder, port }: ServeOptions) => {
  await runningApp?.close()
  const { app, url } = await startBackend(folder, port)
  runningApp = app
  process.send!(url)
})
// Nobody is left who could ask.
process.once('disconnect', () => process.exit())
