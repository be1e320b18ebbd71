// The stand-in forgets everybody and everything; the ready accounts are there again at its next start.
import { rmSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

rmSync(process.env.DATA ?? fileURLToPath(new URL('../.data', import.meta.url)), {
  recursive: true,
  force: true,
})
console.log('Everything is forgotten. A stand-in that is running has to be started again.')
