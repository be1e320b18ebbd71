import type { FastifyInstance } from 'fastify'
import { startBackend } from '../backend/startBackend'

/** Message from `DemoBackend`. Starts a back end with this data folder, which replaces the current one. */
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
// The test process is gone.
process.once('disconnect', () => process.exit())
