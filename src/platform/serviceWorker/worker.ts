import { isBackendPath } from './backendPaths'
import './notifications'

/**
 * The files of the app, written in by the build (scripts/vite/offlineApp.ts). Each name stands for one content: it
 * contains a hash, or the whole hash follows after a question mark.
 */
declare const appFiles: {
  page: string
  /** All scripts and styles but the languages. */
  code: string[]
  languages: Record<string, string>
  /** What the app can do without for a while. */
  rest: string[]
}

/** What the app tells each time it has started. */
export interface AppStarted {
  language: string
  /** The address of its first script. */
  script: string
}

const worker = self as unknown as ServiceWorkerGlobalScope
const { page, code, languages, rest } = appFiles
const files = new Map(
  [...code, ...rest, ...Object.values(languages)].map((file) => [file.split('?')[0]!, file]),
)
const languageKey = '/chosen-language'

/**
 * One cache holds the files of all versions still in use. A page asks for exactly the files it was built with, so a
 * new version can take over at once: what is open goes on with its own files, and the next start gets the new ones.
 */
const opened = caches.open('zorvi')

let installation: Promise<void> = Promise.resolve()

worker.addEventListener('install', (event) => {
  installation = install()
  event.waitUntil(installation)
})

async function install(): Promise<void> {
  const chosen = await (await opened).match(languageKey)
  const language = languages[chosen ? await chosen.text() : 'en']
  const failures = await keepInTurn([page, languages.en!, language!, ...code])
  if (worker.registration.active) {
    // An update comes whole or not yet; what has arrived of it stays for the next attempt.
    if (failures.length) throw failures[0]
    await keepRest()
  }
  await worker.skipWaiting()
}

worker.addEventListener('activate', (event) => event.waitUntil(worker.clients.claim()))

worker.addEventListener('message', (event: ExtendableMessageEvent & { data: AppStarted }) => {
  event.waitUntil(appStarted(event.data))
})

async function appStarted({ language, script }: AppStarted): Promise<void> {
  await (await opened).put(languageKey, new Response(language))
  await installation
  if (languages[language]) await keep(languages[language])
  const { installing, waiting } = worker.registration
  const pages = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true })
  const isAlone = pages.length === 1 && files.has(new URL(script).pathname)
  if (isAlone && !installing && !waiting) await forgetOtherVersions()
  await keepRest()
}

async function keepRest(): Promise<void> {
  const kept = new Set((await (await opened).keys()).map(({ url }) => url))
  await keepInTurn([page, ...files.values()].filter((file) => !kept.has(addressOf(file))))
}

/** A few at a time, to leave the network to the person at the phone. Resolves to what went wrong. */
async function keepInTurn(wanted: string[]): Promise<unknown[]> {
  const failures: unknown[] = []
  const left = wanted.values()
  const fetchInTurn = async () => {
    for (const file of left) await keep(file).catch((error) => failures.push(error))
  }
  await Promise.all([fetchInTurn(), fetchInTurn(), fetchInTurn()])
  return failures
}

async function forgetOtherVersions(): Promise<void> {
  const cache = await opened
  const own = new Set([page, languageKey, ...files.values()].map(addressOf))
  for (const { url } of await cache.keys()) if (!own.has(url)) await cache.delete(url)
}

const addressOf = (file: string) => new URL(file, location.origin).href

/** Fetches a file unless it is there; fails when the server has another version of it by now. */
async function keep(file: string): Promise<void> {
  const cache = await opened
  if (await cache.match(file)) return
  const [path, integrity] = file.split('?') as [string, string?]
  const response = await fetch(path, {
    integrity,
    cache: integrity ? 'no-cache' : 'default',
    priority: 'low',
  })
  if (!response.ok) throw new Error(`${path} was answered with ${response.status}`)
  await cache.put(file, response)
}

worker.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname, searchParams } = new URL(request.url)
  if (request.method !== 'GET' || origin !== location.origin || isBackendPath(pathname)) return
  // A link that leads on to a desktop computer is for the site, not for the app.
  if (searchParams.has('redirectType')) return
  const file = files.get(pathname)
  if (file) event.respondWith(answer(request, file))
  else if (request.mode === 'navigate') event.respondWith(answer(request, page))
  else if (pathname.startsWith('/assets/')) event.respondWith(answer(request, pathname))
})

async function answer(request: Request, file: string): Promise<Response> {
  const kept = await (await opened).match(file)
  return kept ?? fetch(request)
}
