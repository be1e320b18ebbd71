// Setup for all npm scripts. Must not import packages, because it installs them.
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
import { withLock } from './withLock.mjs'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))
/** One lock per clone. */
const lockName = createHash('sha256').update(process.cwd()).digest('hex').slice(0, 12)

export function exitWithError(message) {
  console.error(`\n  ${message}\n`)
  process.exit(1)
}

const [major, minor] = process.versions.node.split('.').map(Number)
const isNodeUnsupported =
  major < 20 || (major === 20 && minor < 19) || major === 21 || (major === 22 && minor < 12)
if (isNodeUnsupported) {
  exitWithError(`Zorvi needs Node 20.19, 22.12 or newer. This is Node ${process.versions.node}.`)
}

/** Installs the packages in package-lock.json, unless they are installed already. */
export const installPackages = () => withLock(lockName, installMissingPackages)

function installMissingPackages(lockFd) {
  if (arePackagesInstalled()) return
  console.log('Installing packages…')
  // No package needs its install script, and some of the scripts would download files.
  // With NODE_ENV=production, npm would skip the build tools unless told to include them.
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
    stdio: ['ignore', 'pipe', 'pipe', lockFd],
  })
  if (npm.status === 0) return
  const output = `${npm.error ?? ''}${npm.stderr}`
  const isRegistryUnreachable = /ENOTFOUND|EAI_AGAIN|ECONN|ETIMEDOUT|ENETUNREACH|ENOTCACHED/.test(output)
  if (isRegistryUnreachable) {
    exitWithError(
      'Some packages aren’t installed yet, and the npm registry can’t be reached. Connect to the internet and try again.',
    )
  }
  console.error(output)
  exitWithError('Installing packages failed. See npm’s output above.')
}

function arePackagesInstalled() {
  const readPackages = (path) => JSON.parse(readFileSync(path, 'utf8')).packages
  if (!existsSync('node_modules/.package-lock.json')) return false
  const installed = readPackages('node_modules/.package-lock.json')
  return Object.entries(readPackages('package-lock.json')).every(
    // Optional packages are builds for specific platforms, so most of them are missing.
    ([path, { version, optional }]) => !path || optional || installed[path]?.version === version,
  )
}

/** The app for the demo back end. `npm run build` writes to `dist` instead. */
const outputFolder = 'dist.local'

/**
 * Builds the app with the development settings, unless the last build is up to date. Replaces the last build only once
 * the new one has succeeded. Resolves to false if the build failed.
 */
export const buildApp = () => withLock(lockName, buildIfChanged)

function buildIfChanged(lockFd) {
  const sources = ['src', 'public', 'scripts/vite', 'index.html', 'vite.config.ts']
  const lastChange = Math.max(...[...sources, 'package.json', 'package-lock.json'].map(latestMtime))
  const settings = hashSettings()
  const stampFile = `${outputFolder}/.built`
  const isUpToDate =
    existsSync(stampFile) &&
    statSync(stampFile).mtimeMs >= lastChange &&
    readFileSync(stampFile, 'utf8') === settings
  if (isUpToDate) return true
  console.log('Building the app…')
  const start = new Date()
  const newFolder = `${outputFolder}.new`
  const options = ['build', '--mode', 'development', '--logLevel', 'warn', '--outDir', newFolder]
  // If the shell has set another NODE_ENV, the app would get React's slow development build.
  const status = runTool('vite', options, { NODE_ENV: 'production' }, lockFd)
  if (status !== 0) {
    rmSync(newFolder, { recursive: true, force: true })
    return false
  }
  writeFileSync(`${newFolder}/.built`, settings)
  // Files edited during the build must count as newer than the build.
  utimesSync(`${newFolder}/.built`, start, start)
  rmSync(outputFolder, { recursive: true, force: true })
  renameSync(newFolder, outputFolder)
  return true
}

/** Hashes all settings, from files and the environment, because they can contain secrets. */
function hashSettings() {
  const files = ['.env', '.env.local', '.env.development', '.env.development.local']
  const fileContents = files.map((file) => (existsSync(file) ? readFileSync(file, 'utf8') : ''))
  const environment = Object.entries(process.env).filter(([name]) => name.startsWith('VITE_'))
  return createHash('sha256')
    .update(JSON.stringify([fileContents, environment.sort()]))
    .digest('hex')
}

/** The latest modification time of a file or of anything in a folder, in ms. */
function latestMtime(path) {
  const { mtimeMs } = statSync(path)
  if (!statSync(path).isDirectory()) return mtimeMs
  return Math.max(mtimeMs, ...readdirSync(path).map((name) => latestMtime(join(path, name))))
}

/** Runs a program from `node_modules/.bin` and returns its exit code. */
export function runTool(tool, options = [], environment = {}, lockFd = 'ignore') {
  const env = { ...process.env, ...environment }
  const stdio = ['inherit', 'inherit', 'inherit', lockFd]
  return spawnSync(join('node_modules/.bin', tool), options, { stdio, env }).status ?? 1
}

/** Returns the port to serve the app on, or exits if it isn't available. */
export async function requireFreePort() {
  const port = Number(process.env.PORT ?? 8393)
  if (!Number.isInteger(port) || port < 1 || port > 65535) {
    exitWithError(`PORT is "${process.env.PORT}", which isn’t a port number.`)
  }
  const error = await new Promise((resolve) => {
    const server = createServer()
    server.once('error', resolve)
    server.listen(port, '127.0.0.1', () => server.close(() => resolve(undefined)))
  })
  if (error?.code === 'EADDRINUSE') {
    exitWithError(
      `Port ${port} is in use. Stop the program that uses it, or choose another port, for example PORT=${port + 1}`,
    )
  }
  if (error)
    exitWithError(`Port ${port} can’t be used (${error.code}). Choose another one, for example PORT=8393`)
  return port
}
