import type { Page } from '@playwright/test'
import { readyPassword } from '../backend/accounts/readyAccounts'
import { forTests } from './test'

/** Opens the app and signs in as a person does; resolves when the home page stands. */
export async function signIn(page: Page, email = 'ana@zorvi.test', password = readyPassword): Promise<void> {
  await page.addInitScript(forTests)
  await page.goto('/')
  await page.getByRole('button', { name: 'Continue with other ways' }).click()
  await page.getByPlaceholder('you@example.com').fill(email)
  await page.getByPlaceholder('Enter Password').fill(password)
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.locator('[data-route="/MainTabPage"]').waitFor()
}
