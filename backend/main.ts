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
  console.error(
    `\n  Another Zorvi keeps its data in ${folder}: stop it, or set DATA to a folder for this one.\n`,
  )
  process.exit(1)
}
const { app, url: address } = await startBackend(folder, Number(process.env.PORT ?? 8393))
// Whoever it concerns may have to try again; all the others go on.
for (const event of ['uncaughtException', 'unhandledRejection'])
  process.on(event, (error) => console.error('Something went wrong, and Zorvi goes on:', error))
// Where nobody reads the log any more, saying so there would go wrong as well, again and again.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {})
console.log(`\n  Zorvi is at ${address}\n`)
console.log(
  `  Ready accounts, password ${demoPassword}: ${demoAccounts.map(({ email }) => email).join(', ')}\n`,
)

for (const signal of ['SIGINT', 'SIGTERM'])
  process.once(signal, () => app.close().finally(() => process.exit(0)))
