/*
 * Checks the port, installs packages and builds the app, then runs the back end in this process.
 * `tsx` is imported late because it may only just have been installed.
 */
import { buildApp, exitWithError, installPackages, requireFreePort } from './prepare.mjs'

await requireFreePort()
await installPackages()
if (!(await buildApp())) exitWithError('Building the app failed. See the output above.')
const { register } = await import('tsx/esm/api')
register()
await import('../backend/main.ts')
