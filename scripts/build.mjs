// The app for a back end of one's own.
import { giveUp, installPackages, run } from './prepare.mjs'

await installPackages()
const { loadEnv } = await import('vite')
if (!loadEnv('production', '.').VITE_UPLOAD_PASSPHRASE) {
  giveUp(
    'Set VITE_UPLOAD_PASSPHRASE: without it nobody can send a file. .env.development names all settings.',
  )
}
process.exitCode = run('vite', ['build'])
