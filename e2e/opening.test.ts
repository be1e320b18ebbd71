import { measureCodeSize } from './measureCodeSize'
import { signIn, signInByForm } from './signIn'
import { expect, test } from './test'
import { waitForOfflineCache } from './waitForOfflineCache'

test('signs in, and is still signed in after a reload', async ({ page }) => {
  const faults: string[] = []
  page.on('pageerror', (error) => faults.push(error.message))
  page.on('console', (message) => message.type() === 'error' && faults.push(message.text()))

  await signInByForm(page)
  await page.reload()
  await expect(page.locator('[data-route="/MainTabPage"]')).toBeVisible()
  expect(faults).toEqual([])
})

test('the stories have their place before they come, and move while somebody looks', async ({
  page,
  context,
}) => {
  let send = () => {}
  const isWanted = new Promise<void>((resolve) => {
    send = resolve
  })
  await context.route('**/get_game_list_by_show_type*', (route) => isWanted.then(() => route.continue()))
  await signIn(page)
  await page.getByText('Lisbon in May').waitFor()
  const place = () => page.getByRole('heading', { name: 'Chats' }).boundingBox()
  const before = await place()

  send()
  const isStill = () =>
    page
      .locator('video')
      .first()
      .evaluate((film: HTMLVideoElement) => film.paused)
  await expect.poll(isStill).toBe(false)
  expect(await place()).toEqual(before)
  await page.getByRole('button', { name: 'Profile' }).tap()
  await expect.poll(isStill).toBe(true)
})

test.describe('in another language', () => {
  test.use({ locale: 'es-ES' })

  test('what the home page asks for is in that language, though its texts come later', async ({
    page,
    context,
  }) => {
    await context.route(/assets\/es-/, async (route) => {
      await page.waitForRequest('**/get_game_list_by_show_type*')
      await route.continue()
    })
    const first = page.waitForRequest('**/get_game_list_by_show_type*')
    await signIn(page)
    expect((await first).headers()['x-user-language']).toBe('es')
  })
})

test.describe('with the service worker', () => {
  test.use({ serviceWorkers: 'allow' })

  test('whoever opens the app without a network can call once there is one', async ({ page, context }) => {
    await signIn(page)
    await page.getByText('Lisbon in May').waitFor()
    await waitForOfflineCache(page)
    await context.setOffline(true)
    await page.reload()
    await expect(page.getByText('Retrieving...')).toBeVisible()
    await page.getByText('Lisbon in May').tap()
    const call = page.locator('[data-route="/GroupChatMessagePage"]').getByLabel('Voice', { exact: true })
    await expect(page.locator('[data-route="/GroupChatMessagePage"]')).toBeVisible()
    await expect(call).toBeHidden()

    await context.setOffline(false)
    await expect(call).toBeVisible()
  })
})

test('the sign-in page needs at most 130 kB of script and style', async ({ page }) => {
  const codeSize = measureCodeSize(page)
  await page.goto('/')
  await page.getByRole('button', { name: 'Continue with other ways' }).waitFor()
  const size = await codeSize()
  expect(size).toBeGreaterThan(10_000)
  expect(size).toBeLessThanOrEqual(130_000)
})
