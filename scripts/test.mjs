// All that must hold before a change may land, the quickest first. Ends at the first stage that fails.
import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { findChromium, hasSafari } from './findBrowsers.mjs'
import { buildApp, giveUp, installPackages, run } from './prepare.mjs'
import { takeTurn } from './withLock.mjs'

await installPackages()
await takeTurn('browsers', installBrowsers)

const start = Date.now()
const reports = mkdtempSync(join(tmpdir(), 'zorvi-test-'))
const count = { passed: 0, failed: 0, skipped: 0 }
/** Browser tests that failed at first. */
let wavering = []

await stage('types', () => run('tsc', ['--noEmit']))
await stage(
  'lint',
  () =>
    run('biome', ['check', '.']) ||
    spawnSync('node', ['scripts/lint-layers.mjs'], { stdio: 'inherit' }).status,
)
await stage('unit tests', () => {
  const path = join(reports, 'unit.json')
  const status = run('vitest', [
    'run',
    '--silent=passed-only',
    '--reporter=dot',
    '--reporter=json',
    `--outputFile.json=${path}`,
  ])
  const { numPassedTests, numFailedTests, numPendingTests } = reportIn(path)
  add(numPassedTests, numFailedTests, numPendingTests)
  return status
})
await stage('build', async () => ((await buildApp()) ? 0 : 1))
await stage('browser tests', () => {
  const path = join(reports, 'browser.json')
  const status = run('playwright', ['test', '--reporter=list,json'], { PLAYWRIGHT_JSON_OUTPUT_FILE: path })
  const { stats = {}, suites = [] } = reportIn(path)
  const { expected = 0, flaky = 0, unexpected, skipped } = stats
  add(expected + flaky, unexpected, skipped)
  wavering = waveringIn(suites)
  return status
})
finish(`All is well, after ${Math.round((Date.now() - start) / 1000)} seconds.`)

async function stage(name, check) {
  console.log(`\n— ${name}`)
  if ((await check()) === 0) return
  count.failed ||= 1
  process.exitCode = 1
  finish(`The ${name} failed; what is wrong stands above.`)
  process.exit()
}

function finish(summary) {
  rmSync(reports, { recursive: true })
  const skipped = count.skipped ? `, ${count.skipped} skipped` : ''
  if (wavering.length > 0) console.log(`\nPassed only at the second attempt:\n${wavering.join('\n')}`)
  if (!hasSafari()) {
    console.log('\nNot tried in Safari’s engine, which needs Debian’s packages webkit2gtk-driver and xvfb.')
  }
  console.log(`\n${summary}\n${count.passed} passed, ${count.failed} failed${skipped}`)
}

function add(passed = 0, failed = 0, skipped = 0) {
  count.passed += passed
  count.failed += failed
  count.skipped += skipped
}

function waveringIn(suites) {
  return suites.flatMap(({ specs = [], suites = [] }) => [
    ...specs
      .filter(({ tests }) => tests.some(({ status }) => status === 'flaky'))
      .map(({ file, line, title }) => `  e2e/${file}:${line} › ${title}`),
    ...waveringIn(suites),
  ])
}

/** A run that broke off has left none. */
function reportIn(path) {
  try {
    return JSON.parse(readFileSync(path, 'utf8'))
  } catch {
    return {}
  }
}

function installBrowsers(turn) {
  if (!findChromium()) installFromDebian('Chromium', ['chromium'], turn)
  if (!findChromium()) giveUp('The browser tests need Chromium: install it, or name its program in CHROMIUM.')
  // Its test is skipped without it.
  if (!hasSafari()) installFromDebian('Safari’s engine', ['webkit2gtk-driver', 'xvfb'], turn)
}

function installFromDebian(name, packages, turn) {
  const mayInstall = process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0
  if (!mayInstall) return
  console.log(`Installing ${name}…`)
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  // A new machine may still be installing other things by itself.
  const patiently = ['-qq', '-o', 'DPkg::Lock::Timeout=600']
  for (const options of [['update'], ['install', '-y', ...packages]]) {
    spawnSync('apt-get', [...patiently, ...options], { stdio: ['ignore', 'ignore', 'inherit', turn], env })
  }
}
