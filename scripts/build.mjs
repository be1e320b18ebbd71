// Builds the app for your own back end.
import { exitWithError, installPackages, runTool } from './prepare.mjs'

await installPackages()
/**
 * Imported here, not at the top, because a static import would look for vite before
 * installPackages has run.
 */
const { loadEnv } = await import('vite')
if (!loadEnv('production', '.').VITE_UPLOAD_PASSPHRASE) {
  exitWithError(
    'Set VITE_UPLOAD_PASSPHRASE. Without it, users can’t upload images of characters or of the assistant. .env.development lists all settings.',
  )
}
process.exitCode = runTool('vite', ['build', '--logLevel', 'warn'], { NODE_ENV: 'production' })
// Only 0, for success, is falsy.
if (!process.exitCode) console.log('The app is in dist.')
