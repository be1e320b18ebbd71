import { existsSync, mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { readyAccounts, readyPassword } from './accounts/readyAccounts'
import { claimFolder } from './claimFolder'
import { createApp } from './createApp'
import { Store } from './Store'
import { serveClient } from './serveClient'

const folder = process.env.DATA ?? fileURLToPath(new URL('../.data/', import.meta.url))
const client = fileURLToPath(new URL('../dist/', import.meta.url))

const port = Number(process.env.PORT ?? 8393)

mkdirSync(folder, { recursive: true })
if (!(await claimFolder(folder))) {
  console.error(
    `\n  Another Zorvi keeps its data in ${folder}: stop it, or set DATA to a folder for this one.\n`,
  )
  process.exit(1)
}
process.loadEnvFile(fileURLToPath(new URL('../.env.development', import.meta.url)))
const app = createApp(new Store(`${folder}/state.jsonl`, port), {
  isHurried: process.env.HURRY === '1',
  folder,
  uploadPassphrase: process.env.VITE_UPLOAD_PASSPHRASE,
  iceServers: JSON.parse(process.env.ICE_SERVERS ?? '[]'),
  relay: {
    addresses: process.env.PUSH_RELAYS?.split(' ').filter(Boolean) ?? [],
    contact: process.env.PUSH_CONTACT ?? '',
  },
})
if (existsSync(client)) serveClient(app, client)

const served = await app.listen({
  port,
  host: process.env.HOST ?? '127.0.0.1',
})
const address = process.env.ADDRESS ?? served.replace('127.0.0.1', 'localhost')
console.log(`\n  Zorvi is at ${address}\n`)
console.log(
  `  Ready accounts, password ${readyPassword}: ${readyAccounts.map(({ email }) => email).join(', ')}\n`,
)

for (const signal of ['SIGINT', 'SIGTERM'])
  process.once(signal, () => app.close().then(() => process.exit(0)))
