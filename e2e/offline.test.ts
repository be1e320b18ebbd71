/*
 * Runs the built app with its service worker in a Spanish browser and checks starts without a
 * network, the change from one deployed version to the next, and the recovery from files that
 * failed or were missing. Each deployment test gets its own copy of the build in a temporary
 * folder, which `serve` publishes and `deploy` edits. The hooks of that server read `failingUrls`,
 * `missingUrls` and `securityPolicy` on each request, so a test steers the server by assigning to
 * them. Results are judged by what the page shows and by what the cache `zorvi` holds.
 */
import { createHash } from 'node:crypto'
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import fastify, { type FastifyInstance } from 'fastify'
import { serveClient } from '../backend/serveClient'
import { expect as baseExpect, test } from './test'
import { waitForOfflineCache } from './waitForOfflineCache'

// The service worker fetches the whole app, which takes a while on a busy machine.
const expect = baseExpect.configure({ timeout: 60_000 })

// The button names below are Spanish because of this locale, so a button found offline also shows
// that the translation is available without a network.
test.use({ locale: 'es-ES', serviceWorkers: 'allow' })

const otherWaysButton = (page: Page) => page.getByRole('button', { name: 'Continuar de otra forma' })

/** Paths of the files that the service worker has cached, without their hashes. */
const cachedFiles = (page: Page) =>
  page.evaluate(async () => {
    // `open` creates the cache if it doesn't exist yet, so an early call gives an empty list
    // instead of an error. That makes the function suitable for polling.
    const requests = await (await caches.open('zorvi')).keys()
    // The pathname leaves out the query, so entries that differ only in their query come back as
    // the same path twice. `countCachedPages` relies on this.
    return requests.map(({ url }) => new URL(url).pathname)
  })

test('starts offline repeatedly, in the browser’s language', async ({ page, context, demoBackend }) => {
  await page.goto('/')
  await otherWaysButton(page).waitFor()
  await waitForOfflineCache(page)
  // The poll comes before the check for unwanted files, because that one runs only once and would
  // pass with an empty cache.
  await expect.poll(() => cachedFiles(page)).toContain('/pictures/icon_h.svg')
  // Responses of the back end must stay out of this cache: a path such as `/api/x` would be listed
  // here, `/pictures/icon_h.svg` isn't.
  expect((await cachedFiles(page)).filter((file) => /^\/(api|im|files|dev)\//.test(file))).toEqual([])

  // With the back end stopped as well, a request that got past the emulated offline mode would
  // still get no answer from it.
  await demoBackend.stop()
  await context.setOffline(true)
  await page.reload()
  await expect(otherWaysButton(page)).toBeVisible()
  // Reloading and opening a new page are two separate starts. The new page is in the same context,
  // so it shares the cache and the service worker.
  await page.close()
  const reopened = await context.newPage()
  await reopened.goto('/')
  await expect(otherWaysButton(reopened)).toBeVisible()
})

test.describe('deployments', () => {
  // `beforeEach` assigns all of these except the server, so no test sees the patterns or the
  // edited files of the one before.
  let folder = ''
  let server: FastifyInstance | undefined
  /** URLs for which the server responds with status 500. */
  let failingUrls = /^$/
  /** URLs that don't exist yet. The server responds with an HTML page, as many servers do for single-page apps. */
  let missingUrls = /^$/
  /** Content Security Policy for all responses, unless empty. */
  let securityPolicy = ''

  test.beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'zorvi-version-'))
    // Needs a finished build in `dist.local`, or the copy throws. Because it is a copy, `deploy`
    // never changes the build itself.
    cpSync('dist.local', folder, { recursive: true })
    // This pattern matches only an empty string. Request URLs begin with a slash, so it stands for
    // "no URL".
    failingUrls = /^$/
    missingUrls = /^$/
    securityPolicy = ''
  })
  test.afterEach(async () => {
    // Closes the server before removing the folder that it serves. The optional call covers a test
    // that ended before it called `serve`.
    await server?.close()
    rmSync(folder, { recursive: true })
  })

  // Replaces the running server, if any, with a new one for the same folder. Port 0 lets the
  // system choose a free port. Pass the returned port to the next call to keep the origin the
  // same, because the browser ties caches and service workers to the origin, and another port
  // would look like a different app.
  async function serve(port = 0): Promise<number> {
    await server?.close()
    server = fastify({
      forceCloseConnections: true,
      // Together with the redirect below, this serves `/foreign.html` as `/foreign`: the browser
      // asks for `/foreign.html`, is sent to `/foreign`, and that is rewritten to
      // `/foreign.html?shown`. The query keeps the rewritten URL from equalling `/foreign.html` in
      // the hook, which would redirect forever.
      rewriteUrl: ({ url }) => (url === '/foreign' ? '/foreign.html?shown' : url!),
    })
    // Sending a reply here ends the request, so the files of the folder are reached only if none
    // of the three conditions holds. Failing URLs take precedence over missing ones.
    server.addHook('onRequest', async ({ url }, reply) => {
      if (failingUrls.test(url)) return reply.status(500).send()
      // Like servers that hide the ".html" in URLs.
      if (url === '/foreign.html') return reply.redirect('/foreign')
      if (missingUrls.test(url)) {
        // The wrong content goes out with status 200 and may be kept for 31,536,000 seconds, which
        // is 365 days. Neither the status nor the browser's HTTP cache tells the app that the file
        // was missing.
        const immutable = 'public, max-age=31536000, immutable'
        return reply.type('text/html').header('Cache-Control', immutable).send('<!doctype html>')
      }
    })
    serveClient(server, folder)
    server.addHook('onSend', async (_, reply) => {
      // Replaces a header of the same name that the reply already has. As the variable is read for
      // each response, a new policy applies without a restart.
      if (securityPolicy) reply.header('Content-Security-Policy', securityPolicy)
    })
    return Number(new URL(await server.listen({ port })).port)
  }

  /** Deploys a new version that only differs in its title. Also updates the page's hash in the service worker. */
  function deploy(title: string): void {
    const page = join(folder, 'index.html')
    const worker = join(folder, 'sw.js')
    const pageHash = () => createHash('sha256').update(readFileSync(page)).digest('base64')
    // Has to be computed before the page is written, because `pageHash` reads the file anew on
    // each call, and the old hash is the text to look for in the worker.
    const previousHash = pageHash()
    writeFileSync(page, readFileSync(page, 'utf8').replace(/<title>.*<\/title>/, `<title>${title}</title>`))
    // The changed hash also changes the bytes of the worker, by which the browser recognizes a new
    // version. If the worker didn't contain the old hash, it would stay the same and no update
    // would start.
    writeFileSync(worker, readFileSync(worker, 'utf8').replace(previousHash, pageHash()))
    // The compressed copies still hold the previous content. `force` ignores the ones that don't
    // exist.
    for (const path of [page, worker]) {
      rmSync(`${path}.br`, { force: true })
      rmSync(`${path}.gz`, { force: true })
    }
  }

  const isUpdating = (page: Page) =>
    page.evaluate(async () => {
      // Without a registration, the result is false, the same as when an update has finished. So a
      // test should first make sure that the update has begun.
      const registration = await navigator.serviceWorker.getRegistration()
      return Boolean(registration?.installing || registration?.waiting)
    })

  test('a new version shows at the second start, even offline, and replaces the old one in the cache', async ({
    context,
  }) => {
    const port = await serve()
    const address = `http://localhost:${port}/`
    const first = await context.newPage()
    await first.goto(address)
    await waitForOfflineCache(first)
    await expect(first).toHaveTitle('Zorvi')

    deploy('Second')
    await serve(port)
    // The old worker still answers this reload from its cache, hence the old title, while the
    // browser gets the new worker in the background.
    await first.reload()
    await expect(first).toHaveTitle('Zorvi')
    const countCachedPages = () =>
      cachedFiles(first).then((files) => files.filter((file) => file === '/').length)
    // During the change, the start page is cached twice, once for each version. Waiting for the
    // second copy ensures that the new version is stored before the network goes away.
    await expect.poll(countCachedPages).toBe(2)
    await expect.poll(() => isUpdating(first)).toBe(false)

    await context.setOffline(true)
    // A reload may still show the old version, so the reload is part of what is repeated. The
    // limit of 500 ms replaces the 60 seconds of `expect`, so that a failed attempt soon leads to
    // the next reload.
    await expect(async () => {
      await first.reload()
      await expect(first).toHaveTitle('Second', { timeout: 500 })
    }).toPass()
    await expect(otherWaysButton(first)).toBeVisible()
    await expect.poll(countCachedPages).toBe(1)
  })

  test('the app works without files that failed to load, and caches them later', async ({ context }) => {
    failingUrls = /ForgetPage|RegisterWidget|icon_back/
    const address = `http://localhost:${await serve()}/`
    const page = await context.newPage()
    await page.goto(address)
    await waitForOfflineCache(page)
    await expect.poll(() => cachedFiles(page)).toContain('/pictures/icon_h.svg')
    expect((await cachedFiles(page)).filter((file) => failingUrls.test(file))).toEqual([])

    const forgotPasswordButton = page.getByRole('button', { name: '¿Olvidaste tu contraseña?' })
    const forgetPage = page.locator('[data-route="/ForgetPage"]')
    const retry = page.getByRole('button', { name: 'Reintentar' })
    await otherWaysButton(page).click()
    await forgotPasswordButton.click()
    await retry.waitFor()
    // Keeps the first pattern for the check at the end, because the next line lets two of the
    // three files load again.
    const failedFiles = failingUrls
    failingUrls = /RegisterWidget/
    await retry.click()
    await expect(async () => {
      // Some browsers never retry a failed import. The app then reloads.
      if ((await forgetPage.count()) === 0) {
        await otherWaysButton(page).click()
        await forgotPasswordButton.click()
      }
      await expect(forgetPage.locator('input').first()).toBeVisible({ timeout: 2000 })
    }).toPass()

    // A short network failure only delays a page.
    await page.reload()
    await otherWaysButton(page).click()
    await page.getByRole('button', { name: 'Registrarse' }).click()
    // The import of the page fails during this second. Nobody presses the retry button afterwards,
    // so the page appears only if the app tries again by itself.
    await page.waitForTimeout(1000)
    failingUrls = /^$/
    await expect(page.locator('[data-route="/RegisterWidget"] input').first()).toBeVisible()

    // Going offline and back gives the page an `online` event without a reload. Afterwards, the
    // cache must contain one file for each of the three names that failed at first.
    await context.setOffline(true)
    await context.setOffline(false)
    await expect
      .poll(async () => (await cachedFiles(page)).filter((file) => failedFiles.test(file)))
      .toHaveLength(3)
  })

  test('an app that was first opened during a deployment gets and caches the missing files afterwards', async ({
    context,
  }) => {
    missingUrls = /ForgetPage/
    const address = `http://localhost:${await serve()}/`
    const page = await context.newPage()
    await page.goto(address)
    await waitForOfflineCache(page)
    await otherWaysButton(page).click()
    const forgotPasswordButton = page.getByRole('button', { name: '¿Olvidaste tu contraseña?' })
    await forgotPasswordButton.click()
    await expect(page.getByRole('button', { name: 'Reintentar' })).toBeVisible()
    await expect.poll(() => cachedFiles(page)).toContain('/pictures/icon_h.svg')
    // The server answered with HTML under the path of a script. Had the worker stored that, the
    // page would stay broken even after the deployment.
    expect((await cachedFiles(page)).filter((file) => missingUrls.test(file))).toEqual([])

    missingUrls = /^$/
    // The HTML for the missing file was marked as cacheable for a year, so merely repeating the
    // request could bring it back from the browser's HTTP cache.
    await page.goto(address)
    await otherWaysButton(page).click()
    await forgotPasswordButton.click()
    await expect(page.locator('[data-route="/ForgetPage"] input').first()).toBeVisible()
    await expect.poll(async () => (await cachedFiles(page)).join()).toContain('ForgetPage')
  })

  test('a first visit during a deployment shows the app once all files have been uploaded', async ({
    context,
  }) => {
    missingUrls = /\/start-.*js/
    const page = await context.newPage()
    await page.goto(`http://localhost:${await serve()}/`)
    // `goto` waits for the load event, so the start script has already been answered with HTML
    // here. The test doesn't reload, so the app has to recover on its own.
    missingUrls = /^$/
    await expect(otherWaysButton(page)).toBeVisible()
  })

  test('a first visit with a broken connection shows the app once the connection works', async ({
    context,
  }) => {
    const page = await context.newPage()
    const codeUrls = /\.(js|css)$/
    await page.route(codeUrls, (route) => route.abort())
    // The app's icon never loads, either.
    await page.route('**/icons/icon.svg', () => {})
    // Waits from before the navigation, so as not to miss the event. A failed request of type
    // `fetch` comes from code in the page rather than from a script or style tag, so the page has
    // noticed the problem by then.
    const requestFailed = page.waitForEvent('requestfailed', (request) => request.resourceType() === 'fetch')
    await page.goto(`http://localhost:${await serve()}/`)
    await requestFailed
    await page.unroute(codeUrls)
    await expect(otherWaysButton(page)).toBeVisible()
  })

  test('a phone without space to cache a new version loads it from the network', async ({ context }) => {
    const port = await serve()
    const page = await context.newPage()
    await page.goto(`http://localhost:${port}/`)
    await waitForOfflineCache(page)

    // Not awaited here, because the listener must be in place before the new worker takes over. It
    // is awaited after the update.
    const workerReplaced = page.evaluate(
      () => new Promise((resolve) => navigator.serviceWorker.addEventListener('controllerchange', resolve)),
    )
    deploy('Second')
    const worker = join(folder, 'sw.js')
    const simulateFullDisk = `Cache.prototype.put = async (_, response) => {
      await response.blob()
      throw new DOMException('No room', 'QuotaExceededError')
    }`
    // Placed before the worker's own code, so that each `put` of the new worker fails like on a
    // full disk. The installed worker isn't affected and keeps its cached files. This must follow
    // `deploy`, which removes the compressed copies of the worker.
    writeFileSync(worker, `${simulateFullDisk}\n${readFileSync(worker, 'utf8')}`)
    await serve(port)
    // Asks for the new worker right away, without a navigation.
    await page.evaluate(async () => (await navigator.serviceWorker.ready).update())
    await workerReplaced
    await page.reload()
    await expect(page).toHaveTitle('Second')

    // The new version was never stored, so the previous one must still be complete in the cache
    // and start offline.
    await context.setOffline(true)
    await page.reload()
    await expect(page).toHaveTitle('Zorvi')
    await expect(otherWaysButton(page)).toBeVisible()
  })

  test('a security policy that was corrected on the server reaches installed apps', async ({ context }) => {
    const port = await serve()
    const page = await context.newPage()
    await page.goto(`http://localhost:${port}/`)
    await waitForOfflineCache(page)
    const cachedPolicy = () =>
      page.evaluate(async () => {
        // Ignores the query, with which the page may be cached. Gives undefined as long as no
        // cache holds the page, so the poll goes on.
        const response = await caches.match('/foreign.html', { ignoreSearch: true })
        return response?.headers.get('Content-Security-Policy')
      })
    await expect.poll(cachedPolicy).toContain('unsafe-inline')

    // Only the header changes. No file differs, so the browser finds no new worker, and the cached
    // page has to be refreshed by other means.
    securityPolicy = "default-src 'self'"
    await page.reload()
    await expect.poll(cachedPolicy).toBe(securityPolicy)
    // The server redirects this address, and browsers reject a redirected response that a service
    // worker returns for a navigation. The title shows that the page opens nevertheless.
    await page.goto(`http://localhost:${port}/foreign.html`)
    await expect(page).toHaveTitle('A page within')

    // Also works if the page isn't cached.
    await page.evaluate(async () => {
      const cache = await caches.open('zorvi')
      await cache.delete('/foreign.html', { ignoreSearch: true })
    })
    await page.reload()
    await expect(page).toHaveTitle('A page within')
  })
})
