// The app for a back end of one's own.
import { giveUp, installPackages, run } from './prepare.mjs'

await installPackages()
const { loadEnv } = await import('vite')
if (!loadEnv('production', '.').VITE_UPLOAD_PASSPHRASE) {
  giveUp(
    'Set VITE_UPLOAD_PASSPHRASE: without it no picture of a character or of the assistant can be sent. .env.development names all settings.',
  )
}
process.exitCode = run('vite', ['build', '--logLevel', 'warn'], { NODE_ENV: 'production' })
if (!process.exitCode) console.log('The app lies in dist.')
