// What every command needs first, on a machine that has nothing but Node. Nothing here may import a package.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import {
  existsSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { takeTurn } from './withLock.mjs'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))
/** Commands in other folders have turns of their own. */
const thisFolder = createHash('sha256').update(process.cwd()).digest('hex').slice(0, 12)

/** Ends with one line that says what is missing. */
export function giveUp(reason) {
  console.error(`\n  ${reason}\n`)
  process.exit(1)
}

const [major, minor] = process.versions.node.split('.').map(Number)
if (major < 20 || (major === 20 && minor < 19) || major === 21 || (major === 22 && minor < 12)) {
  giveUp(`Zorvi needs Node 20.19, 22.12 or newer; this is Node ${process.versions.node}.`)
}

/** Installs the packages that the lock file names, unless they are there. */
export const installPackages = () => takeTurn(thisFolder, install)

function install(turn) {
  if (isInstalled()) return
  console.log('Installing packages…')
  // No package needs its install script, and some of them would download things.
  // With NODE_ENV=production, npm would leave out what builds the app.
  const options = [
    '--ignore-scripts',
    '--include=dev',
    '--no-audit',
    '--no-fund',
    '--prefer-offline',
    '--fetch-retries=1',
  ]
  const npm = spawnSync('npm', ['ci', '--loglevel=error', ...options], {
    encoding: 'utf8',
    stdio: ['ignore', 'pipe', 'pipe', turn],
  })
  if (npm.status === 0) return
  const output = `${npm.error ?? ''}${npm.stderr}`
  if (/ENOTFOUND|EAI_AGAIN|ECONN|ETIMEDOUT|ENETUNREACH|ENOTCACHED/.test(output)) {
    giveUp(
      'The packages are not installed yet, and the npm registry cannot be reached: connect and try again.',
    )
  }
  console.error(output)
  giveUp('The packages could not be installed; npm says why above.')
}

function isInstalled() {
  const packagesIn = (path) => JSON.parse(readFileSync(path, 'utf8')).packages
  if (!existsSync('node_modules/.package-lock.json')) return false
  const installed = packagesIn('node_modules/.package-lock.json')
  return Object.entries(packagesIn('package-lock.json')).every(
    // Optional packages are those for other machines.
    ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
  )
}

/** The app for this machine. `dist` is for a back end of one's own, and stays as `npm run build` has left it. */
const app = 'dist.local'

/**
 * Builds the app with the development settings, unless neither they nor the sources have changed since the last such
 * build. The folder is exchanged at the end: until then, and when the build fails, the app of before stays whole. False
 * when it failed.
 */
export const buildApp = () => takeTurn(thisFolder, build)

function build(turn) {
  const sources = ['src', 'public', 'scripts/vite', 'index.html', 'vite.config.ts']
  const newest = Math.max(...[...sources, 'package.json', 'package-lock.json'].map(lastChange))
  const settings = settingsNow()
  const note = `${app}/.built`
  const isUpToDate =
    existsSync(note) && statSync(note).mtimeMs >= newest && readFileSync(note, 'utf8') === settings
  if (isUpToDate) return true
  console.log('Building the app…')
  const start = new Date()
  const folder = `${app}.new`
  const options = ['build', '--mode', 'development', '--logLevel', 'warn', '--outDir', folder]
  // Where a shell or an editor has set another one, the app would get the slow React that warns.
  const status = run('vite', options, { NODE_ENV: 'production' }, turn)
  if (status !== 0) {
    rmSync(folder, { recursive: true, force: true })
    return false
  }
  writeFileSync(`${folder}/.built`, settings)
  // What was changed while it was built counts as newer.
  utimesSync(`${folder}/.built`, start, start)
  rmSync(app, { recursive: true, force: true })
  renameSync(folder, app)
  return true
}

/** What the files of settings and the environment say, as a hash: a setting may be a secret. */
function settingsNow() {
  const files = ['.env', '.env.local', '.env.development', '.env.development.local']
  const written = files.map((file) => (existsSync(file) ? readFileSync(file, 'utf8') : ''))
  const given = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'))
  return createHash('sha256')
    .update(JSON.stringify([written, given.sort()]))
    .digest('hex')
}

function lastChange(path) {
  const { mtimeMs } = statSync(path)
  if (!statSync(path).isDirectory()) return mtimeMs
  return Math.max(mtimeMs, ...readdirSync(path).map((name) => lastChange(join(path, name))))
}

/** Runs an installed tool to its end and returns its exit code. */
export function run(tool, options = [], environment = {}, turn = 'ignore') {
  const env = { ...process.env, ...environment }
  const stdio = ['inherit', 'inherit', 'inherit', turn]
  return spawnSync(join('node_modules/.bin', tool), options, { stdio, env }).status ?? 1
}

/** The port that the app is to be served at. */
export async function freePort() {
  const port = Number(process.env.PORT ?? 8393)
  if (!Number.isInteger(port) || port < 1 || port > 65535) {
    giveUp(`PORT is "${process.env.PORT}", which is no port number.`)
  }
  const problem = await new Promise((resolve) => {
    const server = createServer()
    server.once('error', resolve)
    server.listen(port, '127.0.0.1', () => server.close(() => resolve(undefined)))
  })
  if (problem?.code === 'EADDRINUSE') {
    giveUp(
      `Port ${port} is taken. Stop what runs there, or set PORT to another number, as in PORT=${port + 1}`,
    )
  }
  if (problem)
    giveUp(`Port ${port} cannot be used (${problem.code}). Set PORT to another number, as in PORT=8393`)
  return port
}
