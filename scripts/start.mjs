import { buildApp, freePort, giveUp, installPackages } from './prepare.mjs'

await freePort()
installPackages()
if (!buildApp()) giveUp('The app could not be built; the reason stands above.')
const { register } = await import('tsx/esm/api')
register()
await import('../backend/main.ts')
