/*
 * Starts the whole server: it loads the settings from the environment file, creates the app with
 * its store, adds the built client if there is one, and then listens. The caller gets the app and
 * the address to open.
 */
import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { FastifyInstance } from 'fastify'
import { createApp } from './createApp'
import { Store } from './Store'
import { serveClient } from './serveClient'

const builtAppFolder = fileURLToPath(new URL('../dist.local/', import.meta.url))

/** Serves the app and the demo back end, which stores its data in `dataFolder`. */
export async function startBackend(
  dataFolder: string,
  port: number,
): Promise<{ app: FastifyInstance; url: string }> {
  // Has to run before the settings are read below. Variables that are already set win over the
  // file.
  process.loadEnvFile(fileURLToPath(new URL('../.env.development', import.meta.url)))
  const publicUrl = process.env.ADDRESS
  const origin = publicUrl ? new URL(publicUrl).origin : `http://localhost:${port}`
  const app = createApp(new Store(`${dataFolder}/state.jsonl`, origin), {
    skipsDelays: process.env.HURRY === '1',
    publicUrl,
    dataFolder,
    uploadPassphrase: process.env.VITE_UPLOAD_PASSPHRASE,
    iceServers: JSON.parse(process.env.ICE_SERVERS ?? '[]'),
    webPush: {
      allowedEndpoints: process.env.PUSH_RELAYS?.split(' ').filter(Boolean) ?? [],
      contact: process.env.PUSH_CONTACT ?? '',
    },
  })
  // Without a build, only the back end runs.
  if (existsSync(builtAppFolder)) serveClient(app, builtAppFolder)
  const localUrl = await app.listen({ port, host: process.env.HOST ?? '127.0.0.1' })
  return { app, url: publicUrl ?? localUrl.replace('127.0.0.1', 'localhost') }
}
