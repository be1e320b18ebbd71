import type { Page } from '@playwright/test'
import { demoPassword } from '../backend/accounts/demoAccounts'
import { prepareAppForTests } from './test'

/** Opens the app where somebody has signed in before; resolves when the home page stands. */
export async function signIn(page: Page, email = 'ana@zorvi.test'): Promise<void> {
  await page.addInitScript(prepareAppForTests)
  const login = await page.request.post('/api/auth/token_by_email', {
    data: { email, password: demoPassword },
  })
  // The phone keeps things for the app's address, which this picture shares.
  await page.goto('/icons/icon-192.png')
  await page.evaluate(
    (login) => {
      localStorage.setItem('zorvi.loginData', JSON.stringify(login))
    },
    await login.text(),
  )
  await page.goto('/')
  await page.locator('[data-route="/MainTabPage"]').waitFor()
}

/** Signs in as a person does. */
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
