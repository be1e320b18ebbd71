import { isBackendPath } from './backendPaths'
import './notifications'

/**
 * The app's files, inserted by the build (scripts/vite/serviceWorkerPlugin.ts). Each name identifies one version of the
 * content: it contains a hash, or a question mark and the full hash follow the name.
 */
declare const appFiles: {
  page: string
  /** All scripts and styles, except for the translations. */
  code: string[]
  languages: Record<string, string>
  /** Files that the app can start without. */
  rest: string[]
}

/** Sent by the app after each start. */
export interface AppStarted {
  language: string
  /** URL of the entry script. */
  script: string
}

const worker = self as unknown as ServiceWorkerGlobalScope
const { page, code, languages, rest } = appFiles
const files = new Map(
  [...code, ...rest, ...Object.values(languages)].map((file) => [file.split('?')[0]!, file]),
)
const languageKey = '/chosen-language'
const retryTimeout = 5000
const retryDelay = 500

/** Only downloaded by devices that lack the font (src/ui/look), and then cached across versions. */
const isFont = (path: string) => /^\/assets\/(roboto|twemoji)-/.test(path)
const isCode = (path: string) => /\.(m?js|css)$/.test(path)
const isPage = (file: string) => /(\/|\.html)(\?|$)/.test(file)

/** Servers respond with the app's page if a file is missing, for example while a new version is being uploaded. */
const isFallbackPage = (response: Response, file: string) =>
  !isPage(file) && Boolean(response.headers.get('Content-Type')?.startsWith('text/html'))

/**
 * One cache holds the files of all versions still in use. Pages request exactly the files that they were built with, so
 * a new worker can take over immediately: open pages keep using their own files, and the next start gets the new ones.
 */
const openCache = () => caches.open('zorvi')

/** Also undefined if the cache can't be read, so that the network is used. A path without hash matches any version. */
async function matchCached(file: string): Promise<Response | undefined> {
  try {
    const cache = await openCache()
    const exact = await cache.match(file)
    // Ignore the query only if necessary: `ignoreSearch` makes the browser search the whole cache.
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
  // On the first visit, take over immediately to retry failed requests (see `fetchWithRetry`). The app is only cached
  // after it has started.
  if (worker.registration.active) {
    // Only install complete updates. Files downloaded so far stay cached for the next attempt. On a full disk, install
    // anyway: missing files come from the network.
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
  // Ignore errors, for example on a full disk.
  await openCache()
    .then((cache) => cache.put(languageKey, new Response(language)))
    .catch(() => {})
  await installation
  await cacheVersion()
  const { installing, waiting } = worker.registration
  const pages = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true })
  const isOnlyVersionInUse = pages.length === 1 && files.has(new URL(script).pathname)
  if (isOnlyVersionInUse && !installing && !waiting && (await matchCached(page))) await deleteOtherVersions()
  await refreshCachedHeaders()
  await cacheRemainingFiles()
}

/**
 * Caches the files that the app needs to start, in the language chosen last. The page comes last, so that an incomplete
 * version doesn't replace the previous one offline. Resolves to the errors, unless they only left a first version
 * incomplete.
 */
async function cacheVersion(): Promise<unknown[]> {
  const languageResponse = await matchCached(languageKey)
  const language = languages[languageResponse ? await languageResponse.text() : 'en']
  const failures = await cacheFiles([languages.en!, ...(language ? [language] : []), ...code])
  // On the first visit, an incomplete version is better than none.
  const isFirstVersion = !(await matchCached('/'))
  const isIncompleteUpdate = failures.length > 0 && !isFirstVersion
  return isIncompleteUpdate ? failures : cacheFiles([page])
}

const cacheRemainingFiles = () => cacheFiles([...files.values()])

const isQuotaError = (error: unknown) => (error as Error).name === 'QuotaExceededError'

/** Downloads only three files at a time, to leave bandwidth for the user. Resolves to the errors. */
async function cacheFiles(requested: string[]): Promise<unknown[]> {
  const failures: unknown[] = []
  const cachedUrls = new Set(await getCachedUrls().catch((): string[] => []))
  // An iterator, so that each of the three loops below takes the next file that is left.
  const missingFiles = requested.filter((file) => !cachedUrls.has(toAbsoluteUrl(file))).values()
  const cacheMissingFiles = async () => {
    for (const file of missingFiles) {
      // Stop on a full disk, or each start would download the whole app without being able to store it.
      if (failures.some(isQuotaError)) return
      await cacheFile(file).catch((error) => failures.push(error))
    }
  }
  await Promise.all([cacheMissingFiles(), cacheMissingFiles(), cacheMissingFiles()])
  return failures
}

async function deleteOtherVersions(): Promise<void> {
  const cache = await openCache()
  const currentUrls = new Set([page, languageKey, ...files.values()].map(toAbsoluteUrl))
  for (const url of await getCachedUrls()) {
    if (!currentUrls.has(url) && !isFont(new URL(url).pathname)) await cache.delete(url)
  }
}

const getCachedUrls = async () => (await (await openCache()).keys()).map(({ url }) => url)

const toAbsoluteUrl = (file: string) => new URL(file, location.origin).href

/** Downloads a file. The integrity check rejects it if the server has another version by now. */
async function cacheFile(file: string, mode?: RequestCache): Promise<void> {
  const [path, integrity] = file.split('?') as [string, string?]
  const fetchWithMode = (cache: RequestCache) => fetch(path, { integrity, cache, priority: 'low' })
  let response = await fetchWithMode(mode ?? (integrity ? 'no-cache' : 'default'))
  // The HTTP cache may still contain the fallback page from a time when the file was missing.
  if (isFallbackPage(response, file)) response = await fetchWithMode('reload')
  if (!response.ok) throw new Error(`${path} responded with ${response.status}`)
  if (isFallbackPage(response, file)) throw new Error(`${path} responded with the app's page`)
  await (await openCache()).put(file, withoutRedirect(response))
}

/** Some servers redirect to the URL without ".html". Browsers reject such responses to navigations, so copy them. */
const withoutRedirect = (response: Response) =>
  response.redirected ? new Response(response.body, response) : response

/**
 * Downloads the cached pages again, because their headers may have changed, for example the content security policy. As
 * long as the HTML stays the same, no update would bring the new headers.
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
  // These links open the back end's page for desktop computers instead of the app.
  if (searchParams.has('redirectType')) return
  const file = files.get(pathname)
  if (file) event.respondWith(respondWithFile(request, file))
  else if (request.mode === 'navigate') event.respondWith(respondWithPage(request))
  // Open pages of an earlier version may request files that this version no longer has.
  else if (/^\/(assets|pictures)\//.test(pathname)) event.respondWith(respondWithFile(request, pathname))
})

async function respondWithFile(request: Request, file: string): Promise<Response> {
  const cached = await matchCached(file)
  if (cached) return cached
  // Follow redirects here. If the browser did, this worker would respond to the new URL with the app's page.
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
  // Don't pass on the app's page: the browser might remember it as the content of this file.
  return isFallbackPage(response, file) ? new Response(null, { status: 404 }) : response
}

/** Hides short interruptions from the page, because some browsers never retry a script that failed to load. */
async function fetchWithRetry(request: Request, file: string): Promise<Response> {
  const deadline = Date.now() + retryTimeout
  while (true) {
    try {
      const response = await fetchFile(request, file)
      // The connection may also break in the middle of the response.
      await response.clone().blob()
      if (response.status < 500 || Date.now() > deadline) return response
    } catch (error) {
      if (Date.now() > deadline) throw error
    }
    await new Promise((resolve) => setTimeout(resolve, retryDelay))
  }
}

async function respondWithPage(request: Request): Promise<Response> {
  const cached = await matchCached(page)
  if (cached) return cached
  try {
    // Without caching headers from the server, the browser would reuse an outdated page for days.
    return await fetch(request, { cache: 'no-cache' })
  } catch (error) {
    // If the disk was too full to cache this version, use the page of an earlier one.
    const previousPage = await matchCached('/')
    if (previousPage) return previousPage
    throw error
  }
}
