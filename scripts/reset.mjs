// Deletes all data of the demo back end. The demo accounts are created again at its next start.
import { rmSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

rmSync(process.env.DATA ?? fileURLToPath(new URL('../.data', import.meta.url)), {
  recursive: true,
  force: true,
})
console.log('Deleted all data. If the demo back end is running, restart it.')
