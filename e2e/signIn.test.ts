/*
 * Follows accounts through their whole life in the browser: registering, signing in by form or
 * popup, resetting a password, and losing or ending a session. The tests recognize pages by their
 * `data-route` attribute. Those that need a signed-in user mostly begin with `signInByForm`, which
 * resolves once the home page is visible. Each test has a back end with fresh data, so a
 * registered account or a changed password doesn't affect the next one. Several tests simulate
 * failures by answering requests themselves or by replacing a browser function.
 */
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

test('a new user can register with an emailed code and is signed in', async ({ page, demoBackend }) => {
  const email = 'dana@zorvi.test'
  await openEmailForm(page)
  await button(page, 'Sign Up').click()
  const form = page.locator('[data-route="/RegisterWidget"]')
  await form.getByPlaceholder('you@example.com').fill(email)
  await button(page, 'Send').click()
  await expect(button(page, '60 s')).toBeVisible()
  // Enter moves to the next field, and submits the form in the last one.
  await form.getByPlaceholder('you@example.com').press('Enter')
  // This types into whatever has the focus, not into a named field. If Enter hadn't moved the
  // focus, the password would end up in the email field and the registration would fail.
  await page.keyboard.type('secret-1')
  await page.keyboard.press('Enter')
  await page.keyboard.type(await demoBackend.verificationCode(email))
  const requests: string[] = []
  page.on('request', (request) => requests.push(request.url()))
  // The first Enter already submits the form. The other two must not register again, which the
  // count of requests below checks.
  for (let tap = 0; tap < 3; tap++) await page.keyboard.press('Enter')

  await expect(home(page)).toBeVisible()
  expect(requests.filter((url) => url.endsWith('/api/auth/register'))).toHaveLength(1)
  await button(page, 'Profile').click()
  await expect(page.getByText(email)).toBeVisible()
})

test('a wrong password shows an error and stays in its field', async ({ page }) => {
  await openEmailForm(page)
  await page.getByPlaceholder('you@example.com').fill('ana@zorvi.test')
  await page.getByPlaceholder('Enter Password').fill('not-it')
  await button(page, 'Sign In').click()
  await expect(page.getByRole('alert').filter({ hasText: 'Wrong email or password' })).toBeVisible()
  await expect(page.getByPlaceholder('Enter Password')).toHaveValue('not-it')
  await expect(home(page)).toBeHidden()
})

test('with the keyboard open, the background doesn’t scroll with the form', async ({ page }) => {
  // No on-screen keyboard appears in the test, so a low viewport imitates the space that one
  // leaves.
  await page.setViewportSize({ width: 360, height: 380 })
  await page.goto('/')
  await page.getByRole('button', { name: 'Continue with other ways' }).tap()
  await page.getByPlaceholder('Enter Password').tap()
  await page.getByRole('button', { name: 'Privacy Policy' }).scrollIntoViewIfNeeded()
  // Selects the background by its structure: it is the `div` three levels above the logo.
  const background = page.locator('[data-route="/LoginPage"] div:has(> div > div > [alt="Zorvi"])')
  // The position is relative to the viewport. A background that had scrolled along with the form
  // would have a negative `top`.
  expect(await background.evaluate((element) => element.getBoundingClientRect().top)).toBe(0)
})

test('zooming the page enlarges all texts by the same factor', async ({ page }) => {
  // At a zoom of 150 %, a phone with a width of 393 pixels has only 262.
  await page.setViewportSize({ width: 262, height: 568 })
  await page.goto('/')
  const button = page.getByRole('button', { name: 'Continue with other ways' })
  // The computed size is a text such as `17px`, from which `parseFloat` takes the 17. The function
  // runs inside the page, so it can't use variables of the test.
  const fontSizeOf = (element: Element) => Number.parseFloat(getComputedStyle(element).fontSize)
  // The button has its own font size, the body the default one.
  const [buttonSize, bodySize] = [
    await button.evaluate(fontSizeOf),
    await page.locator('body').evaluate(fontSizeOf),
  ]
  // The ratio of 17 to 16 has to be the same as without zoom. If only one of the two sizes grew,
  // it would change.
  expect(buttonSize / bodySize).toBeCloseTo(17 / 16)
  // Compares the text size with the screen width. Unzoomed, 16 of 393 pixels are about 4.1 %.
  // Zoomed, the share must be more than 1.3 times that, about 5.3 %, so the body text needs more
  // than 13.9 of the 262 pixels.
  expect(bodySize / 262).toBeGreaterThan((1.3 * 16) / 393)
})

test('a forgotten password can be reset with an emailed code', async ({ page, demoBackend }) => {
  await openEmailForm(page)
  await button(page, 'Forgot Password?').click()
  const form = page.locator('[data-route="/ForgetPage"]')
  await form.getByPlaceholder('you@example.com').fill('ben@zorvi.test')
  await button(page, 'Reset Password').click()
  await form.getByPlaceholder('Verification Code').waitFor()
  // Phones may kill the app while the user is reading the email.
  await page.reload()
  // The email isn't entered again, so the app must have kept it, and the step it was at, across
  // the reload.
  await form.getByPlaceholder('Verification Code').fill(await demoBackend.verificationCode('ben@zorvi.test'))
  await form.getByPlaceholder('Enter Password').fill('changed-1')
  await form.getByPlaceholder('Enter Confirm Password').fill('changed-1')
  await button(page, 'Update Password').click()
  await expect(form).toHaveCount(0)

  // Signing in with the new password proves that the back end has stored it. Without the last
  // argument, the helper would use the demo password.
  await signInByForm(page, 'ben@zorvi.test', 'changed-1')
})

test('a new language applies immediately and survives a reload, and signing out ends the session', async ({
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
  // The button that opened the dialog has the same name, so the search is limited to the topmost
  // dialog.
  await page.getByRole('dialog').last().getByRole('button', { name: 'サインアウト' }).click()
  await expect(page.locator('[data-route="/LoginPage"]')).toBeVisible()
  await expect(home(page)).toHaveCount(0)
  await page.reload()
  await expect(page.locator('[data-route="/LoginPage"]')).toBeVisible()

  // The language outlasts the session: after signing out and reloading, the link and the terms in
  // the frame are still Japanese.
  await page.getByText('利用規約').click()
  await expect(page.frameLocator('iframe').getByText('お願い')).toBeVisible()
})

test('a session ended by the back end opens the sign-in page only once', async ({ page, demoBackend }) => {
  const email = 'chloe@zorvi.test'
  const post = (path: string, data: object) => page.request.post(path, { data })
  await signInByForm(page, email)
  await post('/api/validation/code/send', { email, is_registry: false })
  const verification_code = await demoBackend.verificationCode(email)
  // These requests bypass the app, so the open page doesn't learn that its session has ended until
  // it reloads. The new password equals the old one, which lets `signInByForm` work with its
  // default below.
  await post('/api/auth/update_password', { email, verification_code, new_password: demoPassword })

  await page.reload()
  // More than one request can be refused after the reload, but together they may open only one
  // sign-in page.
  await expect(page.locator('[data-route="/LoginPage"]')).toHaveCount(1)
  await signInByForm(page, email)
})

test('users stay signed in when the browser fails to open the database', async ({ page }) => {
  await signInByForm(page)
  // The init script below runs at every page load from now on. This flag survives reloads too and
  // switches the failure on and off.
  await page.evaluate(() => sessionStorage.setItem('isBroken', 'true'))
  await page.addInitScript(() => {
    // Keeps the original function before it is replaced, bound to `indexedDB` because it can't be
    // called without its object.
    const open = indexedDB.open.bind(indexedDB)
    indexedDB.open = (...database) => {
      if (sessionStorage.getItem('isBroken')) throw new DOMException('Internal error', 'UnknownError')
      return open(...database)
    }
  })
  await page.reload()
  await button(page, 'Try Again').waitFor()
  // A second failed start must not sign the user out either.
  await page.reload()
  await button(page, 'Try Again').waitFor()
  await page.evaluate(() => sessionStorage.clear())
  // With the flag gone, trying again must lead straight to the home page, without a new sign-in.
  await button(page, 'Try Again').tap()
  await expect(home(page)).toBeVisible()

  await page.evaluate(() => sessionStorage.setItem('isBroken', 'true'))
  await page.reload()
  // The other way out of the failure is to sign in anew. The dialog has to close although the
  // database still can't be opened.
  await page.getByRole('dialog').getByRole('button', { name: 'Sign In' }).tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.evaluate(() => sessionStorage.clear())
  await signInByForm(page, 'ben@zorvi.test')
})

test('signs in with a Google account that is chosen in a popup', async ({ page }) => {
  await page.goto('/')
  // Both promises start together, so the popup can't open before the test listens for it.
  const [chooser] = await Promise.all([
    page.waitForEvent('popup'),
    button(page, 'Continue with Google').click(),
  ])
  await chooser.getByRole('button', { name: 'Ana' }).click()
  await expect(home(page)).toBeVisible()
})

test('an expired session opens the sign-in page with an explanation, and stops all requests', async ({
  page,
}) => {
  await signInByForm(page, 'chloe@zorvi.test')
  // The session ends while the app is closed.
  await page.goto('about:blank')
  const requests: string[] = []
  const errors: string[] = []
  page.on('pageerror', ({ message }) => errors.push(message))
  // Routes stay in place across navigations, so the app meets a 401 for each API call from its
  // very first one. Its own files still load normally.
  await page.route('**/api/**', (route) => {
    const url = route.request().url()
    // Unregistering from push notifications can happen at any time.
    if (!url.endsWith('/clear_firebase_token')) requests.push(url)
    return route.fulfill({ status: 401, json: { detail: 'Who are you?' } })
  })
  // With `commit`, this returns before the page has loaded, so the check for the message starts as
  // early as possible.
  await page.goto('/', { waitUntil: 'commit' })
  await expect(page.getByText('Session expired. Please log in again.')).toBeVisible()
  await expect(page.locator('[data-route="/LoginPage"]')).toBeVisible()
  // This has to be a copy. The route handler keeps adding to `requests`, and comparing that array
  // with itself would always succeed.
  const requestsBefore = [...requests]
  await page.waitForTimeout(5_000)
  expect([requests, errors]).toEqual([requestsBefore, []])
})

test('the app works in a browser that blocks all site data', async ({ playwright, baseURL }, info) => {
  const profile = info.outputPath('profile')
  await mkdir(`${profile}/Default`, { recursive: true })
  const settings = { profile: { default_content_setting_values: { cookies: 2 } } }
  // The browser reads its preferences when it starts, so the file must be in the profile before
  // the launch.
  await writeFile(`${profile}/Default/Preferences`, JSON.stringify(settings))
  // The config nests the launch options within the context options, while
  // `launchPersistentContext` expects both in one flat object. They are passed by hand because
  // this context doesn't come from Playwright's fixtures.
  const { launchOptions, ...contextOptions } = config.use!
  const context = await playwright.chromium.launchPersistentContext(profile, {
    ...launchOptions,
    ...contextOptions,
    baseURL: baseURL!,
  })
  const page = await context.newPage()
  // `signIn` can't be used here, as it puts the login data into localStorage.
  await signInByForm(page, 'chloe@zorvi.test')
  // Closes the teen mode dialog, which `prepareAppForTests` can't prevent without localStorage.
  await button(page, 'Got It').tap()
  await page.getByText('Sunday Supper').tap()
  await page.getByRole('textbox', { name: 'Message' }).fill('Nobody keeps this')
  await button(page, 'Send').tap()
  await expect(page.getByText('Nobody keeps this').last()).toBeVisible()
  await context.close()
})
