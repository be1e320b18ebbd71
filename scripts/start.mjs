import { buildApp, freePort, giveUp, installPackages } from './prepare.mjs'

await freePort()
await installPackages()
if (!(await buildApp())) giveUp('The app could not be built; the reason stands above.')
const { register } = await import('tsx/esm/api')
register()
await import('../backend/main.ts')
