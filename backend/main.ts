import { existsSync, mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { readyAccounts, readyPassword } from './accounts/readyAccounts'
import { createApp } from './createApp'
import { Store } from './Store'
import { serveClient } from './serveClient'

const port = Number(process.env.PORT ?? 8393)
const folder = process.env.DATA ?? fileURLToPath(new URL('../.data/', import.meta.url))
const client = fileURLToPath(new URL('../dist/', import.meta.url))

mkdirSync(folder, { recursive: true })
const app = createApp(new Store(`${folder}/state.jsonl`), { isHurried: process.env.HURRY === '1' })
if (existsSync(client)) serveClient(app, client)

await app.listen({ port, host: process.env.HOST ?? '127.0.0.1' })
console.log(`\n  Zorvi is at http://localhost:${port}\n`)
console.log(
  `  Ready accounts, password ${readyPassword}: ${readyAccounts.map(({ email }) => email).join(', ')}\n`,
)

for (const signal of ['SIGINT', 'SIGTERM'])
  process.once(signal, () => app.close().then(() => process.exit(0)))
