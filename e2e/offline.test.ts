import { createHash } from 'node:crypto'
import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import fastify, { type FastifyInstance } from 'fastify'
import { serveClient } from '../backend/serveClient'
import { expect as expectSoon, test } from './test'
import { waitForOfflineCache } from './waitForOfflineCache'

// The service worker fetches the whole app, for which a busy machine needs its time.
const expect = expectSoon.configure({ timeout: 60_000 })

test.use({ locale: 'es-ES', serviceWorkers: 'allow' })

const signInPage = (page: Page) => page.getByRole('button', { name: 'Continuar de otra forma' })

/** What the service worker keeps, without the hashes. */
const cachedFiles = (page: Page) =>
  page.evaluate(async () => {
    const requests = await (await caches.open('zorvi')).keys()
    return requests.map(({ url }) => new URL(url).pathname)
  })

test('opens without a network, again and again, in the chosen language', async ({
  page,
  context,
  demoBackend,
}) => {
  await page.goto('/')
  await signInPage(page).waitFor()
  await waitForOfflineCache(page)
  await expect.poll(() => cachedFiles(page)).toContain('/pictures/icon_h.svg')
  expect((await cachedFiles(page)).filter((file) => /^\/(api|im|files|dev)\//.test(file))).toEqual([])

  await demoBackend.stop()
  await context.setOffline(true)
  await page.reload()
  await expect(signInPage(page)).toBeVisible()
  await page.close()
  const second = await context.newPage()
  await second.goto('/')
  await expect(signInPage(second)).toBeVisible()
})

test.describe('two versions', () => {
  let folder = ''
  let server: FastifyInstance | undefined
  /** Addresses that the server fails to answer. */
  let broken = /^$/
  /** Addresses at which ordinary servers show the app's page: nothing is there yet. */
  let missing = /^$/
  /** Unless it is empty, that of all pages. */
  let policy = ''

  test.beforeEach(() => {
    folder = mkdtempSync(join(tmpdir(), 'zorvi-version-'))
    cpSync('dist.local', folder, { recursive: true })
    broken = /^$/
    missing = /^$/
    policy = ''
  })
  test.afterEach(async () => {
    await server?.close()
    rmSync(folder, { recursive: true })
  })

  async function serve(port = 0): Promise<number> {
    await server?.close()
    server = fastify({
      forceCloseConnections: true,
      rewriteUrl: ({ url }) => (url === '/foreign' ? '/foreign.html?shown' : url!),
    })
    server.addHook('onRequest', async ({ url }, reply) => {
      if (broken.test(url)) return reply.status(500).send()
      // As servers do that show addresses without ".html".
      if (url === '/foreign.html') return reply.redirect('/foreign')
      if (missing.test(url)) {
        const forever = 'public, max-age=31536000, immutable'
        return reply.type('text/html').header('Cache-Control', forever).send('<!doctype html>')
      }
    })
    serveClient(server, folder)
    server.addHook('onSend', async (_, reply) => {
      if (policy) reply.header('Content-Security-Policy', policy)
    })
    return Number(new URL(await server.listen({ port })).port)
  }

  /** The same app under another title, as its build would have written it. */
  function release(title: string): void {
    const page = join(folder, 'index.html')
    const worker = join(folder, 'sw.js')
    const hash = () => createHash('sha256').update(readFileSync(page)).digest('base64')
    const before = hash()
    writeFileSync(page, readFileSync(page, 'utf8').replace(/<title>.*<\/title>/, `<title>${title}</title>`))
    writeFileSync(worker, readFileSync(worker, 'utf8').replace(before, hash()))
    for (const path of [page, worker]) {
      rmSync(`${path}.br`, { force: true })
      rmSync(`${path}.gz`, { force: true })
    }
  }

  const isUpdating = (page: Page) =>
    page.evaluate(async () => {
      const registration = await navigator.serviceWorker.getRegistration()
      return Boolean(registration?.installing || registration?.waiting)
    })

  test('a new version shows at the next start, also without a network, and the old one goes', async ({
    context,
  }) => {
    const port = await serve()
    const address = `http://localhost:${port}/`
    const first = await context.newPage()
    await first.goto(address)
    await waitForOfflineCache(first)
    await expect(first).toHaveTitle('Zorvi')

    release('Second')
    await serve(port)
    await first.reload()
    await expect(first).toHaveTitle('Zorvi')
    const pagesKept = () => cachedFiles(first).then((files) => files.filter((file) => file === '/').length)
    await expect.poll(pagesKept).toBe(2)
    await expect.poll(() => isUpdating(first)).toBe(false)

    await context.setOffline(true)
    await expect(async () => {
      await first.reload()
      await expect(first).toHaveTitle('Second', { timeout: 500 })
    }).toPass()
    await expect(signInPage(first)).toBeVisible()
    await expect.poll(pagesKept).toBe(1)
  })

  test('files that fail to arrive neither disturb the app nor are missing for long', async ({ context }) => {
    broken = /ForgetPage|RegisterWidget|icon_back/
    const address = `http://localhost:${await serve()}/`
    const page = await context.newPage()
    await page.goto(address)
    await waitForOfflineCache(page)
    await expect.poll(() => cachedFiles(page)).toContain('/pictures/icon_h.svg')
    expect((await cachedFiles(page)).filter((file) => broken.test(file))).toEqual([])

    const forgotten = page.getByRole('button', { name: '¿Olvidaste tu contraseña?' })
    const forgetPage = page.locator('[data-route="/ForgetPage"]')
    const retry = page.getByRole('button', { name: 'Reintentar' })
    await signInPage(page).click()
    await forgotten.click()
    await retry.waitFor()
    const missing = broken
    broken = /RegisterWidget/
    await retry.click()
    await expect(async () => {
      // Some browsers need a new start for it.
      if ((await forgetPage.count()) === 0) {
        await signInPage(page).click()
        await forgotten.click()
      }
      await expect(forgetPage.locator('input').first()).toBeVisible({ timeout: 2000 })
    }).toPass()

    // A short break only delays a page.
    await page.reload()
    await signInPage(page).click()
    await page.getByRole('button', { name: 'Registrarse' }).click()
    await page.waitForTimeout(1000)
    broken = /^$/
    await expect(page.locator('[data-route="/RegisterWidget"] input').first()).toBeVisible()

    await context.setOffline(true)
    await context.setOffline(false)
    await expect
      .poll(async () => (await cachedFiles(page)).filter((file) => missing.test(file)))
      .toHaveLength(3)
  })

  test('whoever comes while a version is being uploaded has all of it afterwards', async ({ context }) => {
    missing = /ForgetPage/
    const address = `http://localhost:${await serve()}/`
    const page = await context.newPage()
    await page.goto(address)
    await waitForOfflineCache(page)
    await signInPage(page).click()
    const forgotten = page.getByRole('button', { name: '¿Olvidaste tu contraseña?' })
    await forgotten.click()
    await expect(page.getByRole('button', { name: 'Reintentar' })).toBeVisible()
    await expect.poll(() => cachedFiles(page)).toContain('/pictures/icon_h.svg')
    expect((await cachedFiles(page)).filter((file) => missing.test(file))).toEqual([])

    missing = /^$/
    await page.goto(address)
    await signInPage(page).click()
    await forgotten.click()
    await expect(page.locator('[data-route="/ForgetPage"] input').first()).toBeVisible()
    await expect.poll(async () => (await cachedFiles(page)).join()).toContain('ForgetPage')
  })

  test('whoever comes first while a version is being uploaded sees the app once it is there', async ({
    context,
  }) => {
    missing = /\/start-.*js/
    const page = await context.newPage()
    await page.goto(`http://localhost:${await serve()}/`)
    missing = /^$/
    await expect(signInPage(page)).toBeVisible()
  })

  test('whoever comes first over a bad line sees the app once it holds', async ({ context }) => {
    const page = await context.newPage()
    const isNeeded = /\.(js|css)$/
    await page.route(isNeeded, (route) => route.abort())
    // Nor does the app's mark ever come.
    await page.route('**/icons/icon.svg', () => {})
    const isLost = page.waitForEvent('requestfailed', (request) => request.resourceType() === 'fetch')
    await page.goto(`http://localhost:${await serve()}/`)
    await isLost
    await page.unroute(isNeeded)
    await expect(signInPage(page)).toBeVisible()
  })

  test('a phone without room for a new version gets it from the network', async ({ context }) => {
    const port = await serve()
    const page = await context.newPage()
    await page.goto(`http://localhost:${port}/`)
    await waitForOfflineCache(page)

    const isReplaced = page.evaluate(
      () => new Promise((done) => navigator.serviceWorker.addEventListener('controllerchange', done)),
    )
    release('Second')
    const worker = join(folder, 'sw.js')
    const isFull = `Cache.prototype.put = async (_, response) => {
      await response.blob()
      throw new DOMException('No room', 'QuotaExceededError')
    }`
    writeFileSync(worker, `${isFull}\n${readFileSync(worker, 'utf8')}`)
    await serve(port)
    await page.evaluate(async () => (await navigator.serviceWorker.ready).update())
    await isReplaced
    await page.reload()
    await expect(page).toHaveTitle('Second')

    await context.setOffline(true)
    await page.reload()
    await expect(page).toHaveTitle('Zorvi')
    await expect(signInPage(page)).toBeVisible()
  })

  test('a policy that was mended on the server reaches those who have the app', async ({ context }) => {
    const port = await serve()
    const page = await context.newPage()
    await page.goto(`http://localhost:${port}/`)
    await waitForOfflineCache(page)
    const policyKept = () =>
      page.evaluate(async () => {
        const response = await caches.match('/foreign.html', { ignoreSearch: true })
        return response?.headers.get('Content-Security-Policy')
      })
    await expect.poll(policyKept).toContain('unsafe-inline')

    policy = "default-src 'self'"
    await page.reload()
    await expect.poll(policyKept).toBe(policy)
    await page.goto(`http://localhost:${port}/foreign.html`)
    await expect(page).toHaveTitle('A page within')

    // Nor does it take the phone to keep it.
    await page.evaluate(async () => {
      const cache = await caches.open('zorvi')
      await cache.delete('/foreign.html', { ignoreSearch: true })
    })
    await page.reload()
    await expect(page).toHaveTitle('A page within')
  })
})
