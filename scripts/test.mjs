// Runs all checks and tests, fastest first, and stops at the first stage that fails.
import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findChromium, hasSafari } from './findBrowsers.mjs'
import { buildApp, exitWithError, installPackages, runTool } from './prepare.mjs'
import { withLock } from './withLock.mjs'

await installPackages()
// Unlike the lock in prepare.mjs, this one has the same name in every clone, because apt installs
// for the whole machine.
await withLock('browsers', installBrowsers)

const start = Date.now()
const reportFolder = mkdtempSync(join(tmpdir(), 'zorvi-test-'))
const count = { passed: 0, failed: 0, skipped: 0 }
/** Browser tests that passed only when retried. */
let flakyTests = []

await runStage('types', () => runTool('tsc', ['--noEmit']))
// `||` passes on the first exit code that isn't 0, so the layers are checked only if Biome finds
// nothing.
await runStage(
  'lint',
  () =>
    runTool('biome', ['check', '.']) ||
    spawnSync('node', ['scripts/lint-layers.mjs'], { stdio: 'inherit' }).status,
)
await runStage('unit tests', () => {
  const path = join(reportFolder, 'unit.json')
  const status = runTool('vitest', [
    'run',
    '--silent=passed-only',
    '--reporter=dot',
    '--reporter=json',
    `--outputFile.json=${path}`,
  ])
  // The report is read even if tests failed, so that their number is in the summary before
  // `runStage` exits.
  const { numPassedTests, numFailedTests, numPendingTests } = readReport(path)
  addResults(numPassedTests, numFailedTests, numPendingTests)
  return status
})
// `runStage` expects an exit code, where 0 is success, but `buildApp` resolves to true or false.
await runStage('build', async () => ((await buildApp()) ? 0 : 1))
await runStage('browser tests', () => {
  const path = join(reportFolder, 'browser.json')
  const status = runTool('playwright', ['test', '--reporter=list,json'], {
    PLAYWRIGHT_JSON_OUTPUT_FILE: path,
  })
  const { stats = {}, suites = [] } = readReport(path)
  // Without a report, the defaults keep `expected + flaky` from becoming NaN. The other two may
  // stay undefined, which `addResults` counts as 0.
  const { expected = 0, flaky = 0, unexpected, skipped } = stats
  addResults(expected + flaky, unexpected, skipped)
  flakyTests = listFlakyTests(suites)
  return status
})
finish(`All checks passed in ${Math.round((Date.now() - start) / 1000)} seconds.`)

async function runStage(name, check) {
  console.log(`\n— ${name}`)
  // Anything but 0 is a failure, including the null that `spawnSync` gives for a program that was
  // killed or couldn't start.
  if ((await check()) === 0) return
  // A stage without tests, or one that crashed, counts as one failure.
  count.failed ||= 1
  process.exitCode = 1
  finish(`Failed: ${name}. See the output above.`)
  // Without an argument, this exits with the code set above.
  process.exit()
}

/**
 * Deletes the report folder, so results have to be read and added before. Runs once, either from
 * the failed stage or after the last one.
 */
function finish(summary) {
  rmSync(reportFolder, { recursive: true })
  const skipped = count.skipped ? `, ${count.skipped} skipped` : ''
  if (flakyTests.length > 0) console.log(`\nFlaky, passed only when retried:\n${flakyTests.join('\n')}`)
  if (!hasSafari()) {
    console.log('\nNot tested in Safari’s engine, which needs Debian’s packages webkit2gtk-driver and xvfb.')
  }
  console.log(`\n${summary}\n${count.passed} passed, ${count.failed} failed${skipped}`)
}

function addResults(passed = 0, failed = 0, skipped = 0) {
  count.passed += passed
  count.failed += failed
  count.skipped += skipped
}

function listFlakyTests(suites) {
  // Suites can contain suites, so this collects the specs of each level and then goes deeper.
  return suites.flatMap(({ specs = [], suites = [] }) => [
    ...specs
      .filter(({ tests }) => tests.some(({ status }) => status === 'flaky'))
      .map(({ file, line, title }) => `  e2e/${file}:${line} › ${title}`),
    ...listFlakyTests(suites),
  ])
}

/** Returns an empty object if the run crashed before it wrote its report. */
function readReport(path) {
  try {
    return JSON.parse(readFileSync(path, 'utf8'))
  } catch {
    return {}
  }
}

function installBrowsers(lockFd) {
  if (!findChromium()) installFromDebian('Chromium', ['chromium'], lockFd)
  // Looks again, because `installFromDebian` doesn't report whether it installed anything: it
  // returns silently without root or apt, and ignores apt's exit codes.
  if (!findChromium())
    exitWithError('The browser tests need Chromium. Install it, or set CHROMIUM to the path of its program.')
  // Optional: without Safari's engine, its test is skipped.
  if (!hasSafari()) installFromDebian('Safari’s engine', ['webkit2gtk-driver', 'xvfb'], lockFd)
}

function installFromDebian(name, packages, lockFd) {
  // `getuid` doesn't exist on Windows, where the result is undefined and nothing gets installed.
  const canInstall = process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0
  if (!canInstall) return
  console.log(`Installing ${name}…`)
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  // On a new machine, automatic updates may still hold apt's lock.
  const aptOptions = ['-qq', '-o', 'DPkg::Lock::Timeout=600']
  // The package lists are updated first, because a new machine may have none, and then apt
  // couldn't find the packages.
  for (const options of [['update'], ['install', '-y', ...packages]]) {
    spawnSync('apt-get', [...aptOptions, ...options], { stdio: ['ignore', 'ignore', 'inherit', lockFd], env })
  }
}
