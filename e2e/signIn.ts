import type { Page } from '@playwright/test'
import { demoPassword } from '../backend/accounts/demoAccounts'
import { prepareAppForTests } from './test'

/** Opens the app with a user who is already signed in. Resolves when the home page is visible. */
export async function signIn(page: Page, email = 'ana@zorvi.test'): Promise<void> {
  await page.addInitScript(prepareAppForTests)
  const loginResponse = await page.request.post('/api/auth/token_by_email', {
    data: { email, password: demoPassword },
  })
  // An image from the app's origin gives access to its localStorage without starting the app.
  await page.goto('/icons/icon-192.png')
  await page.evaluate(
    (loginData) => {
      localStorage.setItem('zorvi.loginData', JSON.stringify(loginData))
    },
    await loginResponse.text(),
  )
  await page.goto('/')
  await page.locator('[data-route="/MainTabPage"]').waitFor()
}

/** Signs in with email and password on the sign-in page. */
export async function signInByForm(
  page: Page,
  email = 'ana@zorvi.test',
  password = demoPassword,
): Promise<void> {
  await page.addInitScript(prepareAppForTests)
  await page.goto('/')
  await page.getByRole('button', { name: 'Continue with other ways' }).click()
  await page.getByPlaceholder('you@example.com').fill(email)
  await page.getByPlaceholder('Enter Password').fill(password)
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.locator('[data-route="/MainTabPage"]').waitFor()
}
