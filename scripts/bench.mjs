/*
 * Installs the packages, makes sure that there is a Chromium, builds the app, then runs the
 * benchmarks and exits with their code.
 */
import { findChromium } from './findBrowsers.mjs'
import { buildApp, exitWithError, installPackages, runTool } from './prepare.mjs'

await installPackages()
if (!findChromium())
  exitWithError('The benchmarks need Chromium. Install it, or set CHROMIUM to the path of its program.')
if (!(await buildApp())) exitWithError('Building the app failed. See the output above.')
process.exit(runTool('tsx', ['bench/main.ts', ...process.argv.slice(2)]))
