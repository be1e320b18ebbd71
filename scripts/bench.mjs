import { findChromium } from './findBrowsers.mjs'
import { buildApp, giveUp, installPackages, run } from './prepare.mjs'

await installPackages()
if (!findChromium()) giveUp('The benchmarks need Chromium: install it, or name its program in CHROMIUM.')
if (!(await buildApp())) giveUp('The app could not be built; the reason stands above.')
process.exit(run('tsx', ['bench/main.ts', ...process.argv.slice(2)]))
