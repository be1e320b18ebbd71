import { mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { demoAccounts, demoPassword } from './accounts/demoAccounts'
import { lockFolder } from './lockFolder'
import { startBackend } from './startBackend'

const folder = process.env.DATA ?? fileURLToPath(new URL('../.data/', import.meta.url))

const { ADDRESS } = process.env
if (ADDRESS && !/^https?:\/\/\w/.test(ADDRESS)) {
  console.error(`\n  ADDRESS is "${ADDRESS}": write it as https://…\n`)
  process.exit(1)
}
mkdirSync(folder, { recursive: true })
if (!(await lockFolder(folder))) {
  console.error(`\n  Another Zorvi is using ${folder}. Stop it, or set DATA to a different folder.\n`)
  process.exit(1)
}
const { app, url } = await startBackend(folder, Number(process.env.PORT ?? 8393))
// Only the request that failed is affected, so keep running.
for (const event of ['uncaughtException', 'unhandledRejection'])
  process.on(event, (error) => console.error('Unexpected error, Zorvi keeps running:', error))
// Without this handler, logging to a closed terminal throws, and logging that error throws again, in an endless loop.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
console.log(`\n  Zorvi is at ${url}\n`)
console.log(
  `  Ready accounts, password ${demoPassword}: ${demoAccounts.map(({ email }) => email).join(', ')}\n`,
)

for (const signal of ['SIGINT', 'SIGTERM'])
  process.once(signal, () => app.close().finally(() => process.exit(0)))
