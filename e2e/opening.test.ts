/*
 * Checks what people meet when they open the app: signing in, a stable home page, content in their
 * language, a start without a network, and a small download. Several tests hold back or cut off
 * part of the network and look at the state in between. Routes and listeners are therefore set up
 * before the navigation that they concern.
 */
import { signIn, signInByForm } from './signIn'
import { expect, test } from './test'
import { trackCodeSize } from './trackCodeSize'
import { waitForOfflineCache } from './waitForOfflineCache'

test('signs in, and is still signed in after a reload', async ({ page }) => {
  const errors: string[] = []
  // Collects uncaught exceptions as well as errors on the console. Both listeners precede the
  // first navigation, because earlier events wouldn't be reported.
  page.on('pageerror', (error) => errors.push(error.message))
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()))

  await signInByForm(page)
  await page.reload()
  await expect(page.locator('[data-route="/MainTabPage"]')).toBeVisible()
  expect(errors).toEqual([])
})

test('explains on insecure pages that the app needs https', async ({ page }) => {
  // Runs before the page's own scripts, so they already see the changed value.
  await page.addInitScript(() => Object.defineProperty(window, 'isSecureContext', { value: false }))
  await page.goto('/')
  await expect(page.getByText('starts with https')).toBeVisible()
})

test('loading the games doesn’t shift the home page, and their videos pause when the page is covered', async ({
  page,
  context,
}) => {
  let releaseGames = () => {}
  // The executor runs at once, so `releaseGames` is the real resolver by the time it is called.
  // Until then, each request for the games waits.
  const gamesReleased = new Promise<void>((resolve) => {
    releaseGames = resolve
  })
  await context.route('**/get_game_list_by_show_type*', (route) => gamesReleased.then(() => route.continue()))
  await signIn(page)
  await page.getByText('Lisbon in May').waitFor()
  const positionOfChats = () => page.getByRole('heading', { name: 'Chats' }).boundingBox()
  const before = await positionOfChats()

  releaseGames()
  const isVideoPaused = () =>
    page
      .locator('video')
      .first()
      .evaluate((video: HTMLVideoElement) => video.paused)
  // A playing video proves that the games have arrived. Comparing the positions earlier could pass
  // just because nothing had loaded yet.
  await expect.poll(isVideoPaused).toBe(false)
  expect(await positionOfChats()).toEqual(before)
  await page.getByRole('button', { name: 'Profile' }).tap()
  await expect.poll(isVideoPaused).toBe(true)
})

test.describe('in another language', () => {
  test.use({ locale: 'es-ES' })

  test('the home page requests its content in that language, even before the translations have loaded', async ({
    page,
    context,
  }) => {
    // Holds back the Spanish translations until the games have been requested. If the app waited
    // for the translations first, neither request would proceed and the test would time out.
    await context.route(/assets\/es-/, async (route) => {
      await page.waitForRequest('**/get_game_list_by_show_type*')
      await route.continue()
    })
    const firstRequest = page.waitForRequest('**/get_game_list_by_show_type*')
    await signIn(page)
    expect((await firstRequest).headers()['x-user-language']).toBe('es')
  })
})

test.describe('with the service worker', () => {
  test.use({ serviceWorkers: 'allow' })

  test('after an offline start, voice calls become available when the network is back', async ({
    page,
    context,
  }) => {
    await signIn(page)
    await page.getByText('Lisbon in May').waitFor()
    await waitForOfflineCache(page)
    await context.setOffline(true)
    await page.reload()
    await expect(page.getByText('Retrieving...')).toBeVisible()
    await page.getByText('Lisbon in May').tap()
    const callButton = page
      .locator('[data-route="/GroupChatMessagePage"]')
      .getByLabel('Voice', { exact: true })
    // The chat must be visible first, because `toBeHidden` also passes if the button doesn't exist
    // at all, such as before the page has opened.
    await expect(page.locator('[data-route="/GroupChatMessagePage"]')).toBeVisible()
    await expect(callButton).toBeHidden()

    await context.setOffline(false)
    await expect(callButton).toBeVisible()
  })
})

test('the sign-in page needs at most 130 kB of script and style', async ({ page }) => {
  const codeSize = trackCodeSize(page)
  await page.goto('/')
  await page.getByRole('button', { name: 'Continue with other ways' }).waitFor()
  const size = await codeSize()
  // The lower limit catches a measurement that missed the code: a size of 0 would satisfy the
  // upper limit.
  expect(size).toBeGreaterThan(10_000)
  expect(size).toBeLessThanOrEqual(130_000)
})
