import { isBackendPath } from './backendPaths'
import './notifications'

/**
 * The files of the app, written in by the build (scripts/vite/serviceWorkerPlugin.ts). Each name stands for one content: it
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

/** Fetched by machines that have no such font (src/ui/look), and kept from then on, whatever the version. */
const isFont = (path: string) => /^\/assets\/(roboto|twemoji)-/.test(path)
const isCode = (path: string) => /\.(m?js|css)$/.test(path)
const isPage = (file: string) => /(\/|\.html)(\?|$)/.test(file)

/** Servers answer with the app's page for a file that isn't there, as while a new version is being uploaded. */
const isFallbackPage = (response: Response, file: string) =>
  !isPage(file) && Boolean(response.headers.get('Content-Type')?.startsWith('text/html'))

/**
 * One cache holds the files of all versions still in use. A page asks for exactly the files it was built with, so a
 * new version can take over at once: what is open goes on with its own files, and the next start gets the new ones.
 */
const openCache = () => caches.open('zorvi')

/** Undefined also when the phone's copy can't be read: then the network has it. A path alone finds it in any version. */
async function matchCached(file: string): Promise<Response | undefined> {
  try {
    const cache = await openCache()
    const exact = await cache.match(file)
    // It looks at all that is kept.
    return exact ?? (file.includes('?') ? undefined : await cache.match(file, { ignoreSearch: true }))
  } catch {
    return undefined
  }
}

let installation: Promise<void> = Promise.resolve()

worker.addEventListener('install', (event) => {
  installation = install()
  event.waitUntil(installation)
})

async function install(): Promise<void> {
  // The first version helps from the beginning (see `answer`), and keeps the app once that has started.
  if (worker.registration.active) {
    // An update comes whole or not yet; what has arrived of it stays for the next attempt. What a full phone has no room
    // for comes from the network.
    const failure = (await cacheVersion()).find((error) => !isQuotaError(error))
    if (failure) throw failure
    await cacheRemainingFiles()
  }
  await worker.skipWaiting()
}

worker.addEventListener('activate', (event) => event.waitUntil(worker.clients.claim()))

worker.addEventListener('message', (event: ExtendableMessageEvent & { data: AppStarted | 'tapped' }) => {
  if (event.data !== 'tapped') event.waitUntil(handleAppStarted(event.data))
})

async function handleAppStarted({ language, script }: AppStarted): Promise<void> {
  // A full phone goes without.
  await openCache()
    .then((cache) => cache.put(languageKey, new Response(language)))
    .catch(() => {})
  await installation
  await cacheVersion()
  const { installing, waiting } = worker.registration
  const pages = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true })
  const isAlone = pages.length === 1 && files.has(new URL(script).pathname)
  if (isAlone && !installing && !waiting && (await matchCached(page))) await deleteOtherVersions()
  await refreshCachedHeaders()
  await cacheRemainingFiles()
}

/**
 * What the app can't do without, in the language last chosen. The page comes last: without a network, a version of which
 * something is missing doesn't take the place of the one before. Resolves to what went wrong.
 */
async function cacheVersion(): Promise<unknown[]> {
  const chosen = await matchCached(languageKey)
  const language = languages[chosen ? await chosen.text() : 'en']
  const failures = await cacheFiles([languages.en!, ...(language ? [language] : []), ...code])
  const isFirst = !(await matchCached('/'))
  return failures.length && !isFirst ? failures : cacheFiles([page])
}

const cacheRemainingFiles = () => cacheFiles([...files.values()])

const isQuotaError = (error: unknown) => (error as Error).name === 'QuotaExceededError'

/** A few at a time, to leave the network to the person at the phone. Resolves to what went wrong. */
async function cacheFiles(wanted: string[]): Promise<unknown[]> {
  const failures: unknown[] = []
  const there = new Set(await getCachedUrls().catch((): string[] => []))
  const left = wanted.filter((file) => !there.has(toAbsoluteUrl(file))).values()
  const fetchInTurn = async () => {
    for (const file of left) {
      // Each start would fetch the whole app, and throw it away.
      if (failures.some(isQuotaError)) return
      await cacheFile(file).catch((error) => failures.push(error))
    }
  }
  await Promise.all([fetchInTurn(), fetchInTurn(), fetchInTurn()])
  return failures
}

async function deleteOtherVersions(): Promise<void> {
  const cache = await openCache()
  const own = new Set([page, languageKey, ...files.values()].map(toAbsoluteUrl))
  for (const url of await getCachedUrls()) {
    if (!own.has(url) && !isFont(new URL(url).pathname)) await cache.delete(url)
  }
}

const getCachedUrls = async () => (await (await openCache()).keys()).map(({ url }) => url)

const toAbsoluteUrl = (file: string) => new URL(file, location.origin).href

/** Fetches a file; fails when the server has another version of it by now. */
async function cacheFile(file: string, mode?: RequestCache): Promise<void> {
  const [path, integrity] = file.split('?') as [string, string?]
  const ask = (cache: RequestCache) => fetch(path, { integrity, cache, priority: 'low' })
  let response = await ask(mode ?? (integrity ? 'no-cache' : 'default'))
  // The browser may have kept the page that once stood in its place.
  if (isFallbackPage(response, file)) response = await ask('reload')
  if (!response.ok) throw new Error(`${path} was answered with ${response.status}`)
  if (isFallbackPage(response, file)) throw new Error(`${path} was answered with a page`)
  await (await openCache()).put(file, withoutRedirect(response))
}

/** Some servers lead on to the same address without ".html". As it is, such an answer may not open a page. */
const withoutRedirect = (response: Response) =>
  response.redirected ? new Response(response.body, response) : response

/**
 * Pages are kept with the headers that the server gave them, a policy among them. One that was mended there would never
 * come while the text of the page stays the same.
 */
async function refreshCachedHeaders(): Promise<void> {
  for (const file of [page, files.get('/foreign.html')!]) {
    if (await matchCached(file)) await cacheFile(file, 'reload').catch(() => {})
  }
}

worker.addEventListener('fetch', (event) => {
  const { request } = event
  const { origin, pathname, searchParams } = new URL(request.url)
  if (request.method !== 'GET' || origin !== location.origin || isBackendPath(pathname)) return
  // A link that leads on to a desktop computer is for the site, not for the app.
  if (searchParams.has('redirectType')) return
  const file = files.get(pathname)
  if (file) event.respondWith(respondWithFile(request, file))
  else if (request.mode === 'navigate') event.respondWith(respondWithPage(request))
  // An app that is still open goes on with what the version after it no longer has.
  else if (/^\/(assets|pictures)\//.test(pathname)) event.respondWith(respondWithFile(request, pathname))
})

async function respondWithFile(request: Request, file: string): Promise<Response> {
  const own = await matchCached(file)
  if (own) return own
  // A page that went on to the other address by itself would get the app's there.
  if (request.mode === 'navigate') return withoutRedirect(await fetch(request, { redirect: 'follow' }))
  const response = isCode(file) ? await fetchWithRetry(request, file) : await fetchFile(request, file)
  if (response.ok && isFont(file)) {
    const copy = response.clone()
    void openCache()
      .then((cache) => cache.put(file, copy))
      .catch(() => {})
  }
  return response
}

async function fetchFile(request: Request, file: string): Promise<Response> {
  let response = await fetch(request)
  if (isFallbackPage(response, file)) response = await fetch(new Request(request, { cache: 'reload' }))
  // The page itself would remember what it was told to.
  return isFallbackPage(response, file) ? new Response(null, { status: 404 }) : response
}

/** Some browsers never ask again for code that failed to arrive, so the page doesn't hear of a short break. */
async function fetchWithRetry(request: Request, file: string): Promise<Response> {
  const end = Date.now() + 5000
  while (true) {
    try {
      const response = await fetchFile(request, file)
      // The line can break in the middle, too.
      await response.clone().blob()
      if (response.status < 500 || Date.now() > end) return response
    } catch (error) {
      if (Date.now() > end) throw error
    }
    await new Promise((resolve) => setTimeout(resolve, 500))
  }
}

async function respondWithPage(request: Request): Promise<Response> {
  const own = await matchCached(page)
  if (own) return own
  try {
    // Where the server says nothing of it, the browser would go on with the page of before for days.
    return await fetch(request, { cache: 'no-cache' })
  } catch (error) {
    // Of a version that the phone had no room for, only this one's predecessor is here.
    const before = await matchCached('/')
    if (before) return before
    throw error
  }
}
