import { mkdir, writeFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { demoPassword } from '../backend/accounts/demoAccounts'
import config from '../playwright.config'
import { signInByForm } from './signIn'
import { expect, test } from './test'

const home = (page: Page) => page.locator('[data-route="/MainTabPage"]')
const button = (page: Page, name: string) => page.getByRole('button', { name })

async function openEmailForm(page: Page) {
  await page.goto('/')
  await button(page, 'Continue with other ways').click()
}

test('a new person registers with a mailed code and is known from then on', async ({ page, demoBackend }) => {
  const email = 'dana@zorvi.test'
  await openEmailForm(page)
  await button(page, 'Sign Up').click()
  const form = page.locator('[data-route="/RegisterWidget"]')
  await form.getByPlaceholder('you@example.com').fill(email)
  await button(page, 'Send').click()
  await expect(button(page, '60 s')).toBeVisible()
  // The keyboard's enter key leads from field to field, and at the end signs up.
  await form.getByPlaceholder('you@example.com').press('Enter')
  await page.keyboard.type('secret-1')
  await page.keyboard.press('Enter')
  await page.keyboard.type(await demoBackend.verificationCode(email))
  const requests: string[] = []
  page.on('request', (request) => requests.push(request.url()))
  for (let tap = 0; tap < 3; tap++) await page.keyboard.press('Enter')

  await expect(home(page)).toBeVisible()
  expect(requests.filter((url) => url.endsWith('/api/auth/register'))).toHaveLength(1)
  await button(page, 'Profile').click()
  await expect(page.getByText(email)).toBeVisible()
})

test('a wrong password is told, and what was typed stays', async ({ page }) => {
  await openEmailForm(page)
  await page.getByPlaceholder('you@example.com').fill('ana@zorvi.test')
  await page.getByPlaceholder('Enter Password').fill('not-it')
  await button(page, 'Sign In').click()
  await expect(page.getByRole('alert').filter({ hasText: 'Wrong email or password' })).toBeVisible()
  await expect(page.getByPlaceholder('Enter Password')).toHaveValue('not-it')
  await expect(home(page)).toBeHidden()
})

test('with the keyboard open, the form keeps its place', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 380 })
  await page.goto('/')
  await page.getByRole('button', { name: 'Continue with other ways' }).tap()
  await page.getByPlaceholder('Enter Password').tap()
  await page.getByRole('button', { name: 'Privacy Policy' }).scrollIntoViewIfNeeded()
  const ground = page.locator('[data-route="/LoginPage"] div:has(> div > div > [alt="Zorvi"])')
  expect(await ground.evaluate((element) => element.getBoundingClientRect().top)).toBe(0)
})

test('on a page that is zoomed, all texts grow alike', async ({ page }) => {
  await page.setViewportSize({ width: 262, height: 568 })
  await page.goto('/')
  const button = page.getByRole('button', { name: 'Continue with other ways' })
  const sizeIn = (element: Element) => Number.parseFloat(getComputedStyle(element).fontSize)
  // One has the size of a heading, the other what the page gives to all that names none.
  const [heading, body] = [await button.evaluate(sizeIn), await page.locator('body').evaluate(sizeIn)]
  expect(heading / body).toBeCloseTo(17 / 16)
  expect(body / 262).toBeGreaterThan((1.3 * 16) / 393)
})

test('a forgotten password is replaced by a new one', async ({ page, demoBackend }) => {
  await openEmailForm(page)
  await button(page, 'Forgot Password?').click()
  const form = page.locator('[data-route="/ForgetPage"]')
  await form.getByPlaceholder('you@example.com').fill('ben@zorvi.test')
  await button(page, 'Reset Password').click()
  await form.getByPlaceholder('Verification Code').waitFor()
  // The phone has stopped the app while its owner was reading the mail.
  await page.reload()
  await form.getByPlaceholder('Verification Code').fill(await demoBackend.verificationCode('ben@zorvi.test'))
  await form.getByPlaceholder('Enter Password').fill('changed-1')
  await form.getByPlaceholder('Enter Confirm Password').fill('changed-1')
  await button(page, 'Update Password').click()
  await expect(form).toHaveCount(0)

  await signInByForm(page, 'ben@zorvi.test', 'changed-1')
})

test('the language switches at once, outlives a reload, and signing out ends the session', async ({
  page,
}) => {
  await signInByForm(page)
  await button(page, 'Profile').click()
  await button(page, 'Interface Language').click()
  await page.getByRole('radio', { name: '日本語' }).click()
  await button(page, 'Done').click()
  await expect(page.getByText('サインアウト')).toBeVisible()
  await page.reload()
  await expect(page.locator('html')).toHaveAttribute('lang', 'ja')

  await page.locator('header button').first().click()
  await button(page, 'サインアウト').click()
  await page.getByRole('dialog').last().getByRole('button', { name: 'サインアウト' }).click()
  await expect(page.locator('[data-route="/LoginPage"]')).toBeVisible()
  await expect(home(page)).toHaveCount(0)
  await page.reload()
  await expect(page.locator('[data-route="/LoginPage"]')).toBeVisible()

  await page.getByText('利用規約').click()
  await expect(page.frameLocator('iframe').getByText('お願い')).toBeVisible()
})

test('a session that the back end has ended leads to the sign-in, once', async ({ page, demoBackend }) => {
  const email = 'chloe@zorvi.test'
  const post = (path: string, data: object) => page.request.post(path, { data })
  await signInByForm(page, email)
  await post('/api/validation/code/send', { email, is_registry: false })
  const verification_code = await demoBackend.verificationCode(email)
  await post('/api/auth/update_password', { email, verification_code, new_password: demoPassword })

  await page.reload()
  await expect(page.locator('[data-route="/LoginPage"]')).toHaveCount(1)
  await signInByForm(page, email)
})

test('a database that the browser does not open costs nobody their login', async ({ page }) => {
  await signInByForm(page)
  await page.evaluate(() => sessionStorage.setItem('isBroken', 'true'))
  await page.addInitScript(() => {
    const open = indexedDB.open.bind(indexedDB)
    indexedDB.open = (...database) => {
      if (sessionStorage.getItem('isBroken')) throw new DOMException('Internal error', 'UnknownError')
      return open(...database)
    }
  })
  await page.reload()
  await button(page, 'Try Again').waitFor()
  await page.reload()
  await button(page, 'Try Again').waitFor()
  await page.evaluate(() => sessionStorage.clear())
  await button(page, 'Try Again').tap()
  await expect(home(page)).toBeVisible()

  await page.evaluate(() => sessionStorage.setItem('isBroken', 'true'))
  await page.reload()
  await page.getByRole('dialog').getByRole('button', { name: 'Sign In' }).tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.evaluate(() => sessionStorage.clear())
  await signInByForm(page, 'ben@zorvi.test')
})

test('a Google account is chosen in a window of its own', async ({ page }) => {
  await page.goto('/')
  const [chooser] = await Promise.all([
    page.waitForEvent('popup'),
    button(page, 'Continue with Google').click(),
  ])
  await chooser.getByRole('button', { name: 'Ana' }).click()
  await expect(home(page)).toBeVisible()
})

test('an ended session leads to the sign-in page, which says why, and nothing goes on behind it', async ({
  page,
}) => {
  await signInByForm(page, 'chloe@zorvi.test')
  // The session ends while the app is closed.
  await page.goto('about:blank')
  const requests: string[] = []
  const errors: string[] = []
  page.on('pageerror', ({ message }) => errors.push(message))
  await page.route('**/api/**', (route) => {
    const url = route.request().url()
    // The phone takes its leave when it gets to it: no more notifications.
    if (!url.endsWith('/clear_firebase_token')) requests.push(url)
    return route.fulfill({ status: 401, json: { detail: 'Who are you?' } })
  })
  await page.goto('/', { waitUntil: 'commit' })
  await expect(page.getByText('Session expired. Please log in again.')).toBeVisible()
  await expect(page.locator('[data-route="/LoginPage"]')).toBeVisible()
  const until = [...requests]
  await page.waitForTimeout(5_000)
  expect([requests, errors]).toEqual([until, []])
})

test('a browser that keeps no data of sites runs the app until it is closed', async ({
  playwright,
  baseURL,
}, info) => {
  const profile = info.outputPath('profile')
  await mkdir(`${profile}/Default`, { recursive: true })
  const settings = { profile: { default_content_setting_values: { cookies: 2 } } }
  await writeFile(`${profile}/Default/Preferences`, JSON.stringify(settings))
  const { launchOptions, ...phone } = config.use!
  const context = await playwright.chromium.launchPersistentContext(profile, {
    ...launchOptions,
    ...phone,
    baseURL: baseURL!,
  })
  const page = await context.newPage()
  await signInByForm(page, 'chloe@zorvi.test')
  // It isn't known that this was offered before.
  await button(page, 'Got It').tap()
  await page.getByText('Sunday Supper').tap()
  await page.getByRole('textbox', { name: 'Message' }).fill('Nobody keeps this')
  await button(page, 'Send').tap()
  await expect(page.getByText('Nobody keeps this').last()).toBeVisible()
  await context.close()
})
